#pragma once

#include <cstdint>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "backend/client/backend_exceptions.h"
#include "backend/client/basic_scheduler.h"
#include "backend/records/batch_records.h"
#include "backend/xrq_json_adapter.h"
#include "platform/text/date_time.h"

namespace Corvane::Tarvo::inline Client {

class CommandCallResult;

enum class HttpMethod { GET, POST, PUT, DELETE };

using TypeSerializer = Vantor::Tarvo::XRQJsonAdapter;
using CommandCallback = std::function<void(CommandCallResult&)>;
using Statuses = std::set<int32_t>;

/// How a queue continues after a command has failed.
enum class ErrorStrategy { Resend, Skip, Desync };
struct ErrorRecovery {
  ErrorStrategy Strategy = ErrorStrategy::Desync;
  TimeSpan Delay{};
};

/// A command's name, arguments and callback.
///
///     queue.CallCommand(CommandDescriptor()
///                           .SetCommandName("player.postLogin")
///                           .SetArgs(std::move(args))
///                           .SetCallback([](CommandCallResult& result) { … }));
class CommandDescriptor {
 public:
  CommandDescriptor& SetCommandName(std::string name);
  /// `callback` runs in a later frame, if at all, and again after each `Resend`. It must `Consume`
  /// a failed result. If it captures `this`, guard it with a `Lifetime`.
  CommandDescriptor& SetCallback(CommandCallback callback);
  CommandDescriptor& SetSecret(std::string secret);
  CommandDescriptor& SetMethod(HttpMethod method);
  /// Replaces the arguments that `SetArg` has added.
  CommandDescriptor& SetArgs(AnyRecord args);
  /// Throws `InvalidOperationException` after `SetArgs`.
  CommandDescriptor& SetArg(std::string_view name, const JsonValue& value);
  /// Adds statuses that count as a success, beside those that the queue expects of all commands.
  CommandDescriptor& AddExpectedStatus(const Statuses& statuses);
  /// Only these statuses count as a success, whatever the queue expects.
  CommandDescriptor& SetExpectedStatus(Statuses statuses);
  /// Makes `RequestQueue::IsBlocked` true until the command is finished, unless it is async.
  CommandDescriptor& SetBlockingStatus();
  /// Sends the command without a token, so the backend runs it again if it arrives twice.
  CommandDescriptor& DisableReplays();

  const SystemObject& GetArgs() const { return args_; }

  /// For the queue. Throws without a name, or if no status would be a success.
  std::shared_ptr<CommandCallResult> CreateCommand(const Statuses& queue_statuses,
                                                   int64_t request_id, std::string token,
                                                   Pellix::DateTime time) const;

 private:
  friend class CommandCallResult;

  std::string action_;
  std::string secret_;
  SystemObject args_ = JsonObject();
  CommandCallback callback_;
  Statuses expected_status_;
  HttpMethod method_ = HttpMethod::POST;
  bool has_explicit_expected_status_ = false;
  bool is_replay_disabled_ = false;
  bool is_blocking_ = false;
};

/// A queued command, and later its result. Misuse throws `InvalidOperationException`.
class CommandCallResult {
 public:
  CommandCallResult(CommandDescriptor descriptor, int64_t request_id, OptionalText token,
                    Pellix::DateTime time);

  // For the callback

  /// Returns the result; can be called once. Throws the error of a failed command, an
  /// `UnexpectedStatusException`.
  const JsonText& Consume();
  /// Returns the result as a record; null if the backend has sent none.
  template <Record T>
  std::shared_ptr<T> Consume() {
    const JsonText& value = Consume();
    if (value.GetKind() == JsonKind::Null) return nullptr;
    return std::make_shared<T>(TypeSerializer::FromInternalRep<T>(value));
  }
  // Call one of these after consuming a failure; otherwise the queue calls its `ErrorListener`.
  void Resend(TimeSpan delay = {}) { Choose({ErrorStrategy::Resend, delay}); }
  void Skip(TimeSpan delay = {}) { Choose({ErrorStrategy::Skip, delay}); }

  /// A `CommandStatusCode` or a status of the game; -1 until the reply has arrived.
  int32_t GetStatus() const { return status_; }
  bool HasFailed() const { return error_ != nullptr; }
  /// The messages of a successful reply, by channel.
  const JsonObject& GetMessages() const { return messages_; }
  const std::string& GetAction() const { return descriptor_.action_; }
  const SystemObject& GetArgs() const { return descriptor_.args_; }
  /// The arguments as a `T`; null unless they are a `T` or derive from it.
  template <Record T>
  const T* GetArgs() const {
    const auto* record = std::get_if<AnyRecord>(&descriptor_.args_);
    return record ? record->As<T>() : nullptr;
  }
  Pellix::DateTime GetTime() const { return time_; }
  const OptionalText& GetToken() const { return token_; }
  int64_t GetRequestId() const { return request_id_; }
  HttpMethod GetMethod() const { return descriptor_.method_; }
  bool IsBlocking() const { return descriptor_.is_blocking_; }

  // For the queue

  JsonCommand ToJsonCommand() const;
  /// A copy of the command without a reply.
  std::shared_ptr<CommandCallResult> CloneCommand() const;
  bool IsExpectingStatus(int32_t status) const {
    return descriptor_.expected_status_.contains(status);
  }
  /// `on_success`, if any, runs before the callback.
  void Complete(int32_t status, JsonText data, JsonObject messages,
                const CommandCallback& on_success);
  /// `global_handler`, if any, replaces the callback.
  ErrorRecovery Complete(const UnexpectedStatusException& error,
                         const CommandCallback& global_handler);

 private:
  void BeginCompletion(int32_t status);
  void Choose(ErrorRecovery recovery);

  CommandDescriptor descriptor_;
  int64_t request_id_;
  OptionalText token_;
  Pellix::DateTime time_;

  int32_t status_ = -1;
  bool is_completed_ = false;
  bool is_consumed_ = false;
  JsonText value_;
  JsonObject messages_;
  std::exception_ptr error_;
  std::optional<ErrorRecovery> recovery_;
};

using Batch = std::vector<std::shared_ptr<CommandCallResult>>;

}  // namespace Corvane::Tarvo::inline Client
