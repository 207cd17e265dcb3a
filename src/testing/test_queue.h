#pragma once

#include <memory>
#include <string>
#include <vector>

#include "backend/client/batch_request_queue.h"
#include "backend/client/request_executor.h"

namespace Corvane::Tarvo {

/// A command queue whose requests are not sent anywhere: the test answers them.
struct TestQueue {
  /// Replaces the address, the executors and the error listener of `settings`.
  explicit TestQueue(RequestQueueSettings settings = {});
  TestQueue(const TestQueue&) = delete;
  TestQueue& operator=(const TestQueue&) = delete;

  /// The oldest request that has no answer yet.
  JsonRequest GetRequest() const;
  /// The actions of the oldest request that has no answer yet, with their request ids: "a#1 b#2".
  /// Empty if there is no such request.
  std::string DescribeRequest() const;
  void Answer(std::string text);
  /// Answers the oldest request. Commands without an entry in `responses` succeed with `{}`.
  void Answer(std::vector<JsonCommandResponse> responses = {}, int64_t server_seconds = 1000);

  std::vector<std::shared_ptr<RequestExecutor>> Unanswered;
  /// The errors that have stopped the queue.
  std::vector<std::string> Errors;
  std::shared_ptr<BatchRequestQueue> Queue;
};

}  // namespace Corvane::Tarvo
