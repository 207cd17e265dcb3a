/*
 * Turns an executor's commands into an HTTP request, and the text of the reply into completed
 * commands. The batch queue erases a command from the executor's `Commands` once it is finished,
 * so what is left there still has to be sent. An entry with an unexpected status ends the reading
 * and goes to `Recover`, which keeps, drops or replaces the failed command and deals with the
 * rest. Callbacks and listeners may dispose of the queue, so the batch code checks `IsDisposed`
 * after running them.
 */
#include "backend/client/batch_request_queue.h"

#include <utility>

#include "backend/client/auth_helper.h"
#include "backend/client/command_status_code.h"
#include "backend/client/http_url.h"
#include "backend/client/request_executor.h"

namespace Corvane::Tarvo::inline Client {

std::string BatchRequestQueue::GetBatchRequestData(const JsonRequest& request) {
  // The escaping keeps `&`, `=` and `+` inside the JSON from being read as form syntax: `a&b` is
  // sent as `a%26b`.
  return "batch=" + RequestUtils::EscapeDataString(TypeSerializer::SerializeToString(request));
}

void BatchRequestQueue::WriteRequest(RequestExecutor& executor) {
  JsonRequest request;
  request.AuthKey = GetAuthKey();
  request.LastLoginTime = GetLastLoginTime();
  request.DeviceInfo = TypeSerializer::SerializeToDictionary(GetDeviceInfo()).WithoutNulls();
  // Creates the list even for an executor without commands, so that `push_back` has something to
  // work on.
  request.Commands.emplace();
  for (const auto& command : executor.Commands) {
    request.Commands->push_back(command->ToJsonCommand());
  }
  executor.Body = GetBatchRequestData(request);
}

void BatchRequestQueue::ReadReply(const Executor& executor, const std::string& text) {
  auto reply = TypeSerializer::DeserializeFromString<JsonBatchResponse>(text);
  // Must come before `UpdateServerTimeDelta`, which would otherwise take a default `DateTime` for
  // the server's clock.
  if (reply.ServerTimestamp == Pellix::DateTime()) {
    throw ProtocolException(Describe("The reply does not tell the server's time."));
  }
  UpdateServerTimeDelta(reply.ServerTimestamp);
  const auto& matches_protocol = GetSettings().ProtocolMatchListener;
  if (matches_protocol && !matches_protocol(reply.ProtocolVersion)) {
    throw ProtocolVersionMismatchException(
        Describe("Protocol version mismatch. Server protocol version: {0}", reply.ProtocolVersion));
  }
  Batch& commands = executor->Commands;
  // Taken before the loop, since `commands` shrinks while the entries are read. A reply without
  // `Data` counts as 0 entries.
  const size_t count = reply.Data ? reply.Data->size() : 0;
  if (count != commands.size()) {
    throw ProtocolException(Describe("Batch size from server ({0}) does not match client ({1}).",
                                     count, commands.size()));
  }

  // `i` walks through the reply while `front()` walks through the commands: with three commands
  // and two completed, `i` is 2 and the third command is at the front.
  for (size_t i = 0; i < count; i++) {
    // A copy of the pointer, not a reference, because the command is erased from the batch before
    // it is completed.
    const std::shared_ptr<CommandCallResult> command = commands.front();
    JsonCommandResponse& response = (*reply.Data)[i];
    LogInfo("Process response for requestId = {0}", command->GetRequestId());
    if (response.RequestId != command->GetRequestId()) {
      throw ProtocolException(
          Describe("Command is out of order: commandIndex={0} and requestId={1}", i,
                   command->GetRequestId()));
    }
    // Messages are posted before the status is checked, so those of a failed command are delivered
    // too.
    if (response.Messages) {
      GetNotifier().PostMessages(*response.Messages, {reply.ServerTimestamp, executor->IsAsync});
      if (IsDisposed()) return;
    }
    if (!command->IsExpectingStatus(response.Status)) {
      // Ignores the remaining entries: `Recover` resends their commands, or throws.
      Recover(executor, response);
      return;
    }
    // Erased before the callback runs: if that throws, no completed command is left at the front,
    // where completing it again would throw.
    commands.erase(commands.begin());
    command->Complete(response.Status, std::move(response.Result),
                      std::move(response.Messages).value_or(JsonObject()),
                      GetSettings().SuccessListener);
    if (IsDisposed()) return;
  }
  Next(executor);
}

void BatchRequestQueue::Recover(const Executor& executor, const JsonCommandResponse& response) {
  Batch& commands = executor->Commands;
  const int32_t status = response.Status;
  const std::string reason = response.Reason.value_or("");
  switch (static_cast<CommandStatusCode>(status)) {
    case CommandStatusCode::SecurityAuthenticationFailed:
      // If the refused command is itself the request for a token, renewing the token would only
      // repeat the failure.
      if (commands.front()->GetAction() == AuthUtils::AUTH_GET_TOKEN_END_POINT) {
        throw AuthRenewException(reason, status);
      }
      UpdateAuthToken(executor);
      return;
    case CommandStatusCode::SecurityAuthorizationFailed:
      throw AuthorizationException(reason, status);
    case CommandStatusCode::SecurityNotLoggedIn:
      throw NotLoggedInException(reason, status);
    default:
      break;
  }

  // Runs the status handler, or else the command's callback, and returns what it chose. Without a
  // choice that is `Desync`, so an unhandled failure throws below.
  const ErrorRecovery recovery =
      commands.front()->Complete({status, reason}, FindStatusHandler(status));
  if (IsDisposed()) return;
  switch (recovery.Strategy) {
    case ErrorStrategy::Desync:
      throw UnexpectedStatusException(status, reason);
    case ErrorStrategy::Skip:
      commands.erase(commands.begin());
      break;
    case ErrorStrategy::Resend:
      // A result can be completed only once, so a fresh copy with the same request id takes its
      // place.
      commands.front() = commands.front()->CloneCommand();
      break;
  }
  // If the second of three commands fails, the first is already erased: `Skip` leaves one command
  // to send, `Resend` two. Only skipping the last command empties the batch, and then the delay is
  // not used.
  commands.empty() ? Next(executor) : ResendCommands(executor, recovery.Delay);
}

void XvdRequestQueue::WriteRequest(RequestExecutor& executor) {
  if (executor.Commands.size() != 1) {
    throw ProtocolException(
        Pellix::Format("XvdEngineWebRequestExecutor(RequestQueue must contain exactly 1 command, "
                       "currently have {0}",
                       executor.Commands.size()));
  }
  const SystemObject& args = executor.Commands[0]->GetArgs();
  if (executor.Method == HttpMethod::POST || executor.Method == HttpMethod::PUT) {
    executor.Body = TypeSerializer::SerializeToString(args);
    return;
  }
  HttpUrl url(executor.Url);
  for (const auto& [name, value] : TypeSerializer::SerializeToDictionary(args)) {
    // A list or map has no plain text form for a query, so its name is sent with an empty value.
    const bool is_plain = value.GetKind() != JsonKind::Array && value.GetKind() != JsonKind::Object;
    url.AddQueryParam(name, is_plain ? value.ToText() : "");
  }
  executor.Url = url.ToString();
}

void XvdRequestQueue::ReadReply(const Executor& executor, const std::string& text) {
  // The reply is the bare result without a status, so 0 is passed and the command's expected
  // statuses are not consulted.
  executor->Commands[0]->Complete(0, TypeSerializer::DeserializeFromString<JsonText>(text), {},
                                  GetSettings().SuccessListener);
  Next(executor);
}

}  // namespace Corvane::Tarvo::inline Client
