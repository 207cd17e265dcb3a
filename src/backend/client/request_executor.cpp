#include "backend/client/request_executor.h"

#include <algorithm>
#include <utility>

#include "backend/client/log_manager.h"
#include "content/configs/joined_host.h"
#include "platform/math/random.h"
#include "platform/scenes/behaviour.h"
#include "platform/web/web_request.h"

namespace Corvane::Tarvo::inline Client {

using Pellix::WebRequest;

void RequestExecutor::ExecuteSuccess(std::string data) {
  if (is_disposed_) return;
  LogManager::LogInfo("RequestExecutor(id={0}): Batch request succeeded.", RequestExecutorId);
  if (!AsyncResult.IsCompleted()) AsyncResult.Complete(std::move(data));
}

void RequestExecutor::ExecuteFailure(const std::string& last_error, int tries) {
  if (is_disposed_) return;
  LogManager::LogWarning("RequestExecutor(id={0}): Batch request tried {1} times, failing.",
                         RequestExecutorId, tries);
  if (AsyncResult.IsCompleted()) return;
  AsyncResult.CompleteError(
      std::make_exception_ptr(ServerNotReachableException("Communication error: " + last_error)));
}

void EngineWebRequestExecutor::Execute() {
  LogManager::LogInfo("RequestExecutor(id={0}): Executing request for url = {1}", RequestExecutorId,
                      Url);
  routine_ = host_.StartRoutine(ExecuteRequest(shared_from_this()));
}

void EngineWebRequestExecutor::Dispose() {
  RequestExecutor::Dispose();
  LogManager::LogInfo("RequestExecutor(id={0}): RequestExecutor was disposed!", RequestExecutorId);
  Pellix::Routines::Stop(routine_);
}

static WebRequest GetWebRequest(const RequestExecutor& executor) {
  using enum WebRequest::Method;
  constexpr WebRequest::Method kMethods[] = {Get, Post, Put, Delete};
  WebRequest request(kMethods[static_cast<size_t>(executor.Method)], executor.Url);
  if (!executor.Body.empty()) request.SetBody(Pellix::ToBytes(executor.Body));
  request.SetTimeout(EngineWebRequestExecutor::WEB_REQUEST_TIMEOUT);
  request.SetMaxBytes(Vantor::JoinedHost::MAX_REPLY_BYTES);
  for (const auto& [name, value] : executor.Headers.ToDictionary()) request.SetHeader(name, value);
  return request;
}

Pellix::Routine EngineWebRequestExecutor::ExecuteRequest(std::shared_ptr<RequestExecutor> self) {
  std::string last_error;
  int tries = 0;
  for (int attempt = 1; tries <= NumTries + 1; attempt++) {
    WebRequest request = GetWebRequest(*self);
    co_await request.Send();
    const std::string previous_error = std::exchange(last_error, request.GetError());
    if (last_error.empty()) {
      if (request.GetText().empty()) {
        ExecuteFailure("Didn't receive error but got empty data.", tries + 1);
      } else {
        ExecuteSuccess(std::string(request.GetText()));
      }
      co_return;
    }
    if (last_error != previous_error) {
      LogManager::LogWarning("EngineWebRequestExecutor(id={0}): Batch request error:\n{1}",
                             RequestExecutorId, last_error);
    }
    if (!is_patient_ || !request.IsLost()) tries++;
    const float longest_pause = std::min(static_cast<float>(attempt), LONGEST_PAUSE);
    co_await Pellix::Seconds(longest_pause * Pellix::Random::GetFloat());
  }
  ExecuteFailure(last_error, tries);
}

}  // namespace Corvane::Tarvo::inline Client
