#pragma once

#include "backend/client/request_queue.h"

namespace Corvane::Tarvo::inline Client {

/// The queue to a command server or a logger: batches are sent as a form, and the reply has an
/// entry for each command.
class BatchRequestQueue final : public RequestQueue {
 public:
  using RequestQueue::RequestQueue;

  /// The body of a request.
  static std::string GetBatchRequestData(const JsonRequest& request);

 private:
  void WriteRequest(RequestExecutor& executor) override;
  void ReadReply(const Executor& executor, const std::string& text) override;
  /// Handles an unexpected status of the executor's first command.
  void Recover(const Executor& executor, const JsonCommandResponse& response);
};

/// The queue to the director. Each batch has one command, whose arguments are sent as the query or
/// the body, and whose result is the whole reply.
class XvdRequestQueue final : public RequestQueue {
 public:
  using RequestQueue::RequestQueue;

 private:
  void WriteRequest(RequestExecutor& executor) override;
  void ReadReply(const Executor& executor, const std::string& text) override;
};

}  // namespace Corvane::Tarvo::inline Client
