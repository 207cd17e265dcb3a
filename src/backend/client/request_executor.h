#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "backend/client/async_op_result.h"
#include "backend/client/command.h"
#include "backend/client/name_value_collection.h"
#include "platform/scenes/routine.h"

namespace Corvane::Tarvo::inline Client {

/// Sends one batch to the backend and receives the text of the reply, which the queue then parses.
/// The queue sets the fields, then calls `Execute` once.
class RequestExecutor : public std::enable_shared_from_this<RequestExecutor> {
 public:
  virtual ~RequestExecutor() = default;

  /// Never completes `AsyncResult` within the call.
  virtual void Execute() = 0;
  /// Cancels the exchange; `AsyncResult` is not completed any more.
  virtual void Dispose() { is_disposed_ = true; }

  void ExecuteSuccess(std::string data);
  void ExecuteFailure(const std::string& last_error, int tries);

  const uint32_t RequestExecutorId = ++last_id_;
  HttpMethod Method = HttpMethod::POST;
  std::string Url;
  NameValueCollection Headers;
  std::string Body;
  /// The exchange fails after an empty reply, or `NumTries` + 2 failed attempts.
  /// `EngineWebRequestExecutor` can ignore attempts without a complete response.
  int32_t NumTries = 0;
  /// The commands of the batch that are not finished.
  Batch Commands;
  /// Whether the batch is sent independently of the queue's other batches and their order.
  bool IsAsync = false;
  TypedAsyncOpResult<std::string> AsyncResult;

 private:
  static inline uint32_t last_id_ = 0;
  bool is_disposed_ = false;
};

/// Sends batches over the web. The pauses between the attempts grow and are random, so that not all
/// clients return at once when the server is back.
class EngineWebRequestExecutor final : public RequestExecutor {
 public:
  /// The time limit of each attempt, in seconds.
  static constexpr float WEB_REQUEST_TIMEOUT = 60;
  /// The longest pause between two attempts, in seconds. Short, since the player still waits for
  /// the next attempt when the server is back.
  static constexpr float LONGEST_PAUSE = 2;

  /// The exchange is a routine of `host`, and ends with it. `is_patient`: attempts without a
  /// complete response don't count, so that the exchange lasts until the server is back.
  EngineWebRequestExecutor(Pellix::Behaviour& host, bool is_patient)
      : host_(host), is_patient_(is_patient) {}

  void Execute() override;
  void Dispose() override;

 private:
  /// `self` keeps the executor alive, since the queue releases it while the reply is read.
  Pellix::Routine ExecuteRequest(std::shared_ptr<RequestExecutor> self);

  Pellix::Behaviour& host_;
  const bool is_patient_;
  Pellix::RoutineHandle routine_;
};

}  // namespace Corvane::Tarvo::inline Client
