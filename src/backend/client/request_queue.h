#pragma once

#include <cstdint>
#include <deque>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "backend/client/basic_command_status_handler.h"
#include "backend/client/basic_message_notifier.h"
#include "backend/client/basic_scheduler.h"
#include "backend/client/command.h"
#include "backend/client/log_manager.h"
#include "backend/client/name_value_collection.h"

namespace Corvane::Tarvo::inline Client {

class RequestExecutor;

/// The settings of a queue. Only the first three must be given.
struct RequestQueueSettings {
  std::string BackendUrl = {};
  std::function<std::shared_ptr<RequestExecutor>()> CreateExecutor = {};
  /// Called when a batch has failed for good. Unless it was async, only async commands are sent
  /// from then on.
  std::function<void(const std::exception_ptr&)> ErrorListener = {};

  NameValueCollection RequestHeaders = {};
  /// How long timed commands wait for others before their batch is sent.
  int32_t BatchIntervalSeconds = 15;
  /// A batch with this many commands takes no more.
  int32_t BatchSizeThreshold = 5;
  int32_t BatchRetryLimit = 3;
  Statuses ExpectedStatus = {0};
  /// How far the estimated server time stays behind the server's clock: 1 to 5.
  int32_t InitialClientBufferSeconds = 3;
  /// The estimated server time is only corrected if it is off by more than
  /// `InitialClientBufferSeconds` divided by this factor (1 to 3).
  int32_t ClientBufferDeltaFactor = 2;
  int32_t KeepAliveIntervalSeconds = 30;
  /// Lets the backend notice that the player has logged in elsewhere.
  bool DetectDuplicateSession = true;
  bool EnableGZipResponses = true;

  /// Must send the keep-alive command.
  std::function<void(const std::string& player_id)> KeepAliveListener = {};
  /// Returns false to refuse a reply with this protocol version.
  std::function<bool(int32_t version)> ProtocolMatchListener = {};
  /// Called for each successful command, before its own callback.
  CommandCallback SuccessListener = {};
  std::function<void(const Batch&)> SendListener = {};
  /// Called before a reply is read, and also if there is none.
  std::function<void(const Batch&)> ReceiveListener = {};
};

/// Information about the client that `BatchRequestQueue` sends with every batch.
struct DeviceInfo {
  OptionalText Network = {};
  OptionalText ViewNetwork = {};
  OptionalText Locale = {};
  OptionalText ClientVersion = {};

  JSON_RECORD(Network, ViewNetwork, Locale, ClientVersion);
};

/// Sends commands to one address in batches, one batch at a time, so that all but async commands
/// arrive in order. Also estimates the server's clock. The owner must hold the queue by
/// `std::shared_ptr`, and run its timers by `AdvanceTime`. Derived classes define how a batch is
/// written and its reply read.
class RequestQueue : public BasicScheduler, public std::enable_shared_from_this<RequestQueue> {
 public:
  static constexpr const char* CHECK_POINT_MESSAGE_CHANNEL = "checkpoint";
  static constexpr const char* KEEP_ALIVE_MESSAGE_CHANNEL = "keepAlive";
  static constexpr const char* LOGIN_MESSAGE_CHANNEL = "login";

  using OptionalTime = std::optional<Pellix::DateTime>;

  /// Throws `InvalidOperationException` for invalid settings.
  explicit RequestQueue(RequestQueueSettings settings);
  RequestQueue(const RequestQueue&) = delete;
  RequestQueue& operator=(const RequestQueue&) = delete;
  virtual ~RequestQueue();

  // These return the command's request id. `time` is the estimated server time by default, and
  // always 0 before the first reply. Once the queue is disposed they throw
  // `InvalidOperationException`.

  /// Sends the command and all that are waiting, as soon as the batches before them are finished.
  int64_t CallCommand(const CommandDescriptor& descriptor, OptionalTime time = {});
  /// Sends the command with all waiting ones after a delay, by default the batch interval. If the
  /// delay of an earlier command is still running, it applies to this one too.
  int64_t TimedCommand(const CommandDescriptor& descriptor, OptionalTime time = {},
                       std::optional<int32_t> delay_in_seconds = {});
  /// Sends the command only when something else causes its batch to be sent.
  int64_t LazyCommand(const CommandDescriptor& descriptor, OptionalTime time = {});
  /// Sends the command alone and at once, whatever else is being sent.
  int64_t AsyncCommand(const CommandDescriptor& descriptor, OptionalTime time = {});

  /// Sends the waiting commands without waiting for more.
  void Flush();
  void ForceKeepAlive();

  /// Drops all commands without calling back, and refuses new ones.
  void Dispose();
  bool IsDisposed() const { return is_disposed_; }

  /// For unexpected statuses that `match` accepts, except 800 to 802, `handler` is called instead
  /// of the command's callback. If several handlers match, the last one added is called.
  void AddStatusHandler(CommandCallback handler, std::function<bool(int32_t status)> match);

  Pellix::Subscription AddMessageObserver(std::string channel, MessageListener observer) {
    return notifier_.AddListener(std::move(channel), std::move(observer));
  }
  /// For a channel of `ServerMessage`s. The observer only gets those with a `Message`. Exceptions
  /// while reading them or in the observer are logged, and don't affect the reply.
  template <Record T>
  Pellix::Subscription AddMessageObserver(
      std::string channel,
      std::function<void(const std::vector<T>&, const MessageOrigin&)> observer);

  const std::string& GetPlayerId() const { return player_id_; }
  void SetPlayerId(std::string player_id);
  const std::string& GetPlayerSecret() const { return player_secret_; }
  void SetPlayerSecret(std::string secret);
  const OptionalText& GetAuthKey() const { return auth_key_; }
  void SetAuthKey(OptionalText key);
  DeviceInfo& GetDeviceInfo() { return device_info_; }

  /// Commands in the open batch.
  int GetNumQueuedCommands() const { return static_cast<int>(open_batch_.size()); }
  /// Commands in the open batch and in the batches that wait for their turn.
  int GetNumUnsentCommands() const;
  int GetNumUnsentBatches() const { return static_cast<int>(unsent_batches_.size()); }
  int GetNumActiveAsyncRequests() const { return static_cast<int>(async_executors_.size()); }
  /// Whether every command is finished.
  bool IsIdle() const { return !IsSending() && open_batch_.empty(); }
  /// Whether any command is unfinished, except for those in the open batch.
  bool IsSending() const {
    return current_executor_ || !async_executors_.empty() || !unsent_batches_.empty();
  }
  /// Whether any blocking command is unfinished. Async ones don't count.
  bool IsBlocked() const;

  static Pellix::DateTime GetClientUtcNow();
  /// The estimated time of the server, a little behind its clock.
  Pellix::DateTime GetServerUtcNow() const;
  /// How far the client's clock is estimated to be ahead of the server's.
  TimeSpan GetServerTimeDelta() const { return server_time_delta_; }
  // The server's time in the last reply, and how far the client's clock was ahead of it.
  Pellix::DateTime GetRawServerTime() const { return raw_server_time_; }
  TimeSpan GetRawServerTimeDelta() const { return raw_server_time_delta_; }

 protected:
  using Executor = std::shared_ptr<RequestExecutor>;

  /// Puts the executor's commands into its address or its body.
  virtual void WriteRequest(RequestExecutor& executor) = 0;
  /// Unless a callback disposes the queue, must end in `Next`, `ResendCommands`, `UpdateAuthToken`
  /// or an exception, which calls the `ErrorListener`.
  virtual void ReadReply(const Executor& executor, const std::string& text) = 0;

  /// Ends the executor's batch, and sends the next one.
  void Next(const Executor& executor);
  /// Resends the executor's commands after `delay`. Unless it is async, other batches wait.
  void ResendCommands(const Executor& executor, TimeSpan delay);
  /// Resends the executor's remaining commands; unless it is async, renews the token first.
  void UpdateAuthToken(const Executor& executor);

  void UpdateServerTimeDelta(Pellix::DateTime server_timestamp);
  /// Null if there is none.
  CommandCallback FindStatusHandler(int32_t status) const;
  BasicMessageNotifier& GetNotifier() { return notifier_; }
  const RequestQueueSettings& GetSettings() const { return settings_; }
  std::optional<int64_t> GetLastLoginTime() const { return last_login_time_; }

  /// Formats a message that begins with the queue's id.
  std::string Describe(std::string_view format, const auto&... arguments) const {
    return Pellix::Format("RequestQueue(id={0}): ", id_) + Pellix::Format(format, arguments...);
  }
  void LogInfo(std::string_view format, const auto&... arguments) const {
    if (LogManager::HasLogger()) LogManager::LogInfo("{0}", Describe(format, arguments...));
  }

 private:
  struct StatusHandler {
    CommandCallback Handle;
    std::function<bool(int32_t)> Match;
  };

  void ObserveOwnChannels();
  void RequireNotDisposed(std::string_view operation) const;
  void RequireIdentity(std::string_view operation) const;
  std::shared_ptr<CommandCallResult> SetUp(std::string_view kind,
                                           const CommandDescriptor& descriptor, OptionalTime time);
  void CloseBatch();
  void Process();
  void PostCommands(Batch commands, bool is_async);
  void OnExecutorComplete(const Executor& executor);
  /// Removes the executor from the active ones.
  void Release(const Executor& executor);
  void HandleDesync(const std::exception_ptr& error);
  void CancelTimers();
  void ScheduleKeepAlive(Pellix::DateTime last_keep_alive);

  static inline uint32_t last_id_ = 0;
  const uint32_t id_ = ++last_id_;
  RequestQueueSettings settings_;
  DeviceInfo device_info_;
  std::string player_id_;
  std::string player_secret_;
  OptionalText auth_key_;
  std::optional<int64_t> last_login_time_;

  Batch open_batch_;
  std::deque<Batch> unsent_batches_;
  /// Sends the current batch. Stays set while commands wait to be resent, and once the batch has
  /// failed for good.
  Executor current_executor_;
  std::vector<Executor> async_executors_;
  int64_t next_request_id_ = 1;
  int32_t pending_batch_flush_ = 0;
  int32_t pending_keep_alive_ = 0;
  bool is_disposed_ = false;

  BasicCommandStatusHandler temporary_failure_handler_;
  std::deque<StatusHandler> handlers_;
  BasicMessageNotifier notifier_;
  std::vector<Pellix::Subscription> own_channels_;

  /// The server's time in the first reply.
  OptionalTime server_start_time_;
  Pellix::DateTime raw_server_time_;
  Pellix::DateTime last_queued_time_;
  TimeSpan server_time_delta_{};
  TimeSpan raw_server_time_delta_{};
};

template <Record T>
Pellix::Subscription RequestQueue::AddMessageObserver(
    std::string channel,
    std::function<void(const std::vector<T>&, const MessageOrigin&)> observer) {
  MessageListener convert = [observer = std::move(observer)](const JsonValue& data,
                                                             const MessageOrigin& origin) {
    const auto* list = std::get_if<JsonArray>(&data);
    if (!list) return;
    try {
      std::vector<T> messages;
      for (const JsonValue& element : *list) {
        T message = TypeSerializer::FromInternalRep<T>(element);
        if (message.Message) messages.push_back(std::move(message));
      }
      observer(messages, origin);
    } catch (const std::exception&) {
      LogManager::LogException(std::current_exception());
    }
  };
  return notifier_.AddListener(std::move(channel), std::move(convert));
}

}  // namespace Corvane::Tarvo::inline Client
