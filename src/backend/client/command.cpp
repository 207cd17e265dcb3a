/*
 * Builds commands and carries them from request to result. A `CommandDescriptor` collects the
 * settings, and `CreateCommand` copies it into a `CommandCallResult`, which the queue writes out
 * with `ToJsonCommand`. When the reply arrives, one of the two `Complete` overloads stores the
 * outcome and runs the callback, which calls `Consume` and, after a failure, may choose to resend
 * or skip. The flags for completed and consumed and the stored recovery enforce that order.
 */
#include "backend/client/command.h"

#include <utility>

namespace Corvane::Tarvo::inline Client {

using Pellix::InvalidOperationException;

CommandDescriptor& CommandDescriptor::SetCommandName(std::string name) {
  action_ = std::move(name);
  return *this;
}

CommandDescriptor& CommandDescriptor::SetCallback(CommandCallback callback) {
  callback_ = std::move(callback);
  return *this;
}

CommandDescriptor& CommandDescriptor::SetSecret(std::string secret) {
  secret_ = std::move(secret);
  return *this;
}

CommandDescriptor& CommandDescriptor::SetMethod(HttpMethod method) {
  method_ = method;
  return *this;
}

CommandDescriptor& CommandDescriptor::SetArgs(AnyRecord args) {
  args_ = std::move(args);
  return *this;
}

// Rebuilds the object so that a replaced argument keeps its position: setting `a` to 3 in `a:1,
// b:2` gives `a:3, b:2`, while a new name goes to the end.
CommandDescriptor& CommandDescriptor::SetArg(std::string_view name, const JsonValue& value) {
  const auto* named = std::get_if<JsonObject>(&args_);
  if (!named) throw InvalidOperationException("An args object has already been set.");
  JsonObject changed;
  for (const auto& [key, old] : *named) changed.Add(key, key == name ? value : old);
  if (!changed.Find(name)) changed.Add(name, value);
  // Only now may `args_` change, as `named` points into it.
  args_ = std::move(changed);
  return *this;
}

CommandDescriptor& CommandDescriptor::AddExpectedStatus(const Statuses& statuses) {
  expected_status_.insert(statuses.begin(), statuses.end());
  return *this;
}

// Also discards statuses added earlier. With a queue that expects 0, adding 99 gives 0 and 99,
// whereas setting 99 gives 99 alone.
CommandDescriptor& CommandDescriptor::SetExpectedStatus(Statuses statuses) {
  expected_status_ = std::move(statuses);
  has_explicit_expected_status_ = true;
  return *this;
}

CommandDescriptor& CommandDescriptor::SetBlockingStatus() {
  is_blocking_ = true;
  return *this;
}

CommandDescriptor& CommandDescriptor::DisableReplays() {
  is_replay_disabled_ = true;
  return *this;
}

std::shared_ptr<CommandCallResult> CommandDescriptor::CreateCommand(const Statuses& queue_statuses,
                                                                    int64_t request_id,
                                                                    std::string token,
                                                                    Pellix::DateTime time) const {
  if (action_.empty()) throw InvalidOperationException("CommandName is null or empty.");
  // Works on a copy, so the queue's statuses don't stick to this descriptor and it can create
  // further commands, even for another queue.
  CommandDescriptor descriptor = *this;
  if (!has_explicit_expected_status_) descriptor.AddExpectedStatus(queue_statuses);
  if (descriptor.expected_status_.empty()) {
    throw Pellix::ArgumentException("Must have at least one expected status value.");
  }
  return std::make_shared<CommandCallResult>(
      std::move(descriptor), request_id,
      is_replay_disabled_ ? std::nullopt : OptionalText(std::move(token)), time);
}

CommandCallResult::CommandCallResult(CommandDescriptor descriptor, int64_t request_id,
                                     OptionalText token, Pellix::DateTime time)
    : descriptor_(std::move(descriptor)),
      request_id_(request_id),
      token_(std::move(token)),
      time_(time) {}

const JsonText& CommandCallResult::Consume() {
  if (!is_completed_) {
    throw InvalidOperationException("Operation isn't completed, can't consume the result.");
  }
  if (is_consumed_) throw InvalidOperationException("Result has already been consumed.");
  // Set before the error is rethrown: a callback that catches the error has consumed the result
  // and may then call `Resend` or `Skip`.
  is_consumed_ = true;
  if (error_) std::rethrow_exception(error_);
  return value_;
}

void CommandCallResult::Choose(ErrorRecovery recovery) {
  // `Complete` also fills `recovery_` when it ends, so a choice made after the callback has
  // returned is refused as well.
  if (recovery_) {
    throw InvalidOperationException(
        "Can't resend, skip, or desync a result instance more than once.");
  }
  if (!is_consumed_) {
    throw InvalidOperationException(
        "Can't resend or skip command if CommandCallResult was not completed or consumed.");
  }
  if (!error_) {
    throw InvalidOperationException("Can't resend or skip command if there is no exception.");
  }
  recovery_ = recovery;
}

JsonCommand CommandCallResult::ToJsonCommand() const {
  return {.Time = time_,
          .Token = token_,
          .RequestId = request_id_,
          .Action = descriptor_.action_,
          .Secret = descriptor_.secret_.empty() ? std::nullopt : OptionalText(descriptor_.secret_),
          .Args = descriptor_.args_};
}

// The request id stays the same because the queue matches replies by it, and the token stays so
// that the backend can recognise a repeat. Status, result and recovery start afresh.
std::shared_ptr<CommandCallResult> CommandCallResult::CloneCommand() const {
  return std::make_shared<CommandCallResult>(descriptor_, request_id_, token_, time_);
}

void CommandCallResult::BeginCompletion(int32_t status) {
  if (is_completed_) throw InvalidOperationException("Can't complete result more than once.");
  // Set before the callbacks run, since `Consume` refuses a result that isn't completed.
  is_completed_ = true;
  status_ = status;
}

void CommandCallResult::Complete(int32_t status, JsonText data, JsonObject messages,
                                 const CommandCallback& on_success) {
  BeginCompletion(status);
  value_ = std::move(data);
  messages_ = std::move(messages);
  // Both functions get the same result, so a listener that consumes it makes the callback's own
  // `Consume` throw.
  if (on_success) on_success(*this);
  if (descriptor_.callback_) descriptor_.callback_(*this);
}

ErrorRecovery CommandCallResult::Complete(const UnexpectedStatusException& error,
                                          const CommandCallback& global_handler) {
  BeginCompletion(error.Status);
  error_ = std::make_exception_ptr(error);
  if (const CommandCallback& handler = global_handler ? global_handler : descriptor_.callback_) {
    // Outside the `try`: if the handler lets the error from `Consume` escape, it reaches the queue
    // unchanged.
    handler(*this);
    try {
      // Catches a handler that ignored the failure. The error is thrown here and nested in an
      // `InvalidOperationException`, so the log can still show the status.
      if (!is_consumed_) Consume();
    } catch (const UnexpectedStatusException&) {
      std::throw_with_nested(InvalidOperationException(
          "The completion callback did not call Consume and there is an exception."));
    }
  }
  // Without a handler, or if it consumed the error but chose nothing, the default is `Desync`.
  if (!recovery_) recovery_.emplace();
  return *recovery_;
}

}  // namespace Corvane::Tarvo::inline Client
