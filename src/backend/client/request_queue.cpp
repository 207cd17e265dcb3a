#include "backend/client/request_queue.h"

#include <algorithm>
#include <cassert>
#include <utility>

#include "backend/client/auth_helper.h"
#include "backend/client/command_status_code.h"
#include "backend/client/request_executor.h"
#include "backend/json/time_utils.h"
#include "backend/records/server_messages.h"
#include "platform/system/clock.h"

namespace Corvane::Tarvo::inline Client {

using Pellix::DateTime;
using std::chrono::seconds;

static void Validate(const RequestQueueSettings& s) {
  const std::pair<bool, const char*> rules[] = {
      {!s.BackendUrl.empty(), "BackendUrl can't be null or empty."},
      {s.BatchIntervalSeconds >= 1, "BatchIntervalSeconds must be greater than zero."},
      {s.BatchSizeThreshold >= 1, "BatchSizeThreshold must be greater than zero."},
      {s.BatchRetryLimit >= 0, "BatchRetryLimit must be zero or greater."},
      {s.InitialClientBufferSeconds >= 1 && s.InitialClientBufferSeconds <= 5,
       "InitialClientBufferSeconds must be in the range 1 <= x <= 5."},
      {s.ClientBufferDeltaFactor >= 1 && s.ClientBufferDeltaFactor <= 3,
       "ClientBufferDeltaFactor must be in the range 1 <= x <= 3."},
      {s.KeepAliveIntervalSeconds >= 1, "KeepAliveIntervalSeconds must be greater than zero."},
      {s.ErrorListener != nullptr, "ErrorListener can't be null."},
      {s.CreateExecutor != nullptr, "CreateExecutor can't be null."}};
  for (const auto& [holds, message] : rules) {
    if (!holds) throw Pellix::InvalidOperationException(message);
  }
}

static bool IsTemporaryFailure(int32_t status) {
  using enum CommandStatusCode;
  const auto code = static_cast<CommandStatusCode>(status);
  return code == ABTestNoData || code == ExternalNetworkError ||
         code == CannotTranscodeDataModelBackwards || code == L2CacheTimeout ||
         code == L2CacheFailure;
}

RequestQueue::RequestQueue(RequestQueueSettings settings) : settings_(std::move(settings)) {
  Validate(settings_);
  if (settings_.EnableGZipResponses) settings_.RequestHeaders.Set("Accept-Encoding", "gzip");
  ObserveOwnChannels();
  AddStatusHandler(
      [this](CommandCallResult& result) { temporary_failure_handler_.OnCommandComplete(result); },
      &IsTemporaryFailure);
}

RequestQueue::~RequestQueue() { Dispose(); }

void RequestQueue::ObserveOwnChannels() {
  const auto on_login = [this](const std::vector<LoginMessage>& data, const MessageOrigin&) {
    if (data.empty()) return;
    const int64_t time = data[0].Message->LoginTime;
    last_login_time_ = time > 0 ? std::optional(time) : std::nullopt;
  };
  const auto on_keep_alive = [this](const std::vector<KeepAliveMessage>& data,
                                    const MessageOrigin& origin) {
    if (data.empty()) return;
    const int64_t count = data[0].Message->KeepAliveTime;
    const DateTime time = TimeUtils::MsToDateTime(count);
    const bool is_plausible =
        abs(GetTimeBetween(time, origin.ServerTimestamp)) <= std::chrono::days(1);
    ScheduleKeepAlive(is_plausible ? time : TimeUtils::SecToDateTime(count));
  };
  const auto on_checkpoint = [this](const JsonValue&, const MessageOrigin& origin) {
    if (!origin.IsAsync) return;
    throw ProtocolException(
        Describe("command was sent asynchronously but generated checkpoint message."));
  };
  if (settings_.DetectDuplicateSession) {
    own_channels_.push_back(AddMessageObserver<LoginMessage>(LOGIN_MESSAGE_CHANNEL, on_login));
  }
  own_channels_.push_back(
      AddMessageObserver<KeepAliveMessage>(KEEP_ALIVE_MESSAGE_CHANNEL, on_keep_alive));
  own_channels_.push_back(AddMessageObserver(CHECK_POINT_MESSAGE_CHANNEL, on_checkpoint));
}

void RequestQueue::RequireNotDisposed(std::string_view operation) const {
  if (!is_disposed_) return;
  throw Pellix::InvalidOperationException(
      Describe("Can't {0} for a disposed request queue.", operation));
}

void RequestQueue::RequireIdentity(std::string_view operation) const {
  if (!player_id_.empty() && !player_secret_.empty()) return;
  throw ProtocolException(Describe("Can't {0}. The player id and/or secret is null.", operation));
}

std::shared_ptr<CommandCallResult> RequestQueue::SetUp(std::string_view kind,
                                                       const CommandDescriptor& descriptor,
                                                       OptionalTime time) {
  RequireNotDisposed(kind);
  // Commands have the time 0 until the server's time is known.
  const DateTime stamp = server_start_time_ ? time.value_or(GetServerUtcNow()) : TimeUtils::EPOCH;
  const int64_t request_id = next_request_id_++;
  std::string token = Pellix::Format(
      "{0}_{1}_{2}_{3}", server_start_time_.value_or(TimeUtils::EPOCH).ToUnixSeconds(),
      stamp.ToUnixSeconds(), request_id, GetClientUtcNow().ToUnixMilliseconds());
  auto command =
      descriptor.CreateCommand(settings_.ExpectedStatus, request_id, std::move(token), stamp);
  last_queued_time_ = stamp;
  LogInfo("{0} - {1}, with requestId - {2}", kind, command->GetAction(), request_id);
  return command;
}

int64_t RequestQueue::CallCommand(const CommandDescriptor& descriptor, OptionalTime time) {
  const int64_t id =
      open_batch_.emplace_back(SetUp("CallCommand", descriptor, time))->GetRequestId();
  CloseBatch();
  Process();
  return id;
}

int64_t RequestQueue::TimedCommand(const CommandDescriptor& descriptor, OptionalTime time,
                                   std::optional<int32_t> delay_in_seconds) {
  const seconds delay(delay_in_seconds.value_or(settings_.BatchIntervalSeconds));
  if (delay.count() < 1) {
    throw Pellix::ArgumentException("delayInSeconds must be greater than zero.");
  }
  const int64_t id =
      open_batch_.emplace_back(SetUp("TimedCommand", descriptor, time))->GetRequestId();
  if (GetNumQueuedCommands() >= settings_.BatchSizeThreshold) CloseBatch();
  if (!IsPending(pending_batch_flush_)) {
    pending_batch_flush_ = Schedule(delay, [this] {
      CloseBatch();
      Process();
    });
  }
  return id;
}

int64_t RequestQueue::LazyCommand(const CommandDescriptor& descriptor, OptionalTime time) {
  const int64_t id =
      open_batch_.emplace_back(SetUp("LazyCommand", descriptor, time))->GetRequestId();
  if (GetNumQueuedCommands() >= settings_.BatchSizeThreshold) CloseBatch();
  return id;
}

int64_t RequestQueue::AsyncCommand(const CommandDescriptor& descriptor, OptionalTime time) {
  const auto command = SetUp("AsyncCommand", descriptor, time);
  PostCommands({command}, /*is_async=*/true);
  return command->GetRequestId();
}

void RequestQueue::Flush() {
  RequireNotDisposed("Flush ");
  LogInfo("Flush");
  CloseBatch();
  Process();
}

void RequestQueue::CloseBatch() {
  if (!open_batch_.empty()) unsent_batches_.push_back(std::exchange(open_batch_, {}));
}

void RequestQueue::Process() {
  if (is_disposed_ || current_executor_ || unsent_batches_.empty()) return;
  Batch batch = std::move(unsent_batches_.front());
  unsent_batches_.pop_front();
  LogInfo("Starting a batch flush, with {0} commands. ", batch.size());
  if (settings_.SendListener) settings_.SendListener(batch);
  PostCommands(std::move(batch), /*is_async=*/false);
}

void RequestQueue::PostCommands(Batch commands, bool is_async) {
  assert(!commands.empty());
  const Executor executor = settings_.CreateExecutor();
  executor->Method = commands[0]->GetMethod();
  for (const auto& command : commands) {
    if (command->GetMethod() == executor->Method) continue;
    throw ProtocolException("Can't call commands with different methods in one batch");
  }
  executor->Url = settings_.BackendUrl;
  executor->Headers = settings_.RequestHeaders;
  executor->NumTries = settings_.BatchRetryLimit;
  executor->Commands = std::move(commands);
  executor->IsAsync = is_async;
  executor->AsyncResult = TypedAsyncOpResult<std::string>(
      [this, posted = executor.get()] { OnExecutorComplete(posted->shared_from_this()); });
  WriteRequest(*executor);
  (is_async ? async_executors_.emplace_back() : current_executor_) = executor;
  executor->Execute();
}

void RequestQueue::OnExecutorComplete(const Executor& executor) {
  // A callback may make the owner release this queue.
  const auto self = shared_from_this();
  try {
    if (settings_.ReceiveListener) settings_.ReceiveListener(executor->Commands);
    if (!is_disposed_) ReadReply(executor, executor->AsyncResult.End());
  } catch (const std::exception&) {
    HandleDesync(std::current_exception());
  }
}

void RequestQueue::Release(const Executor& executor) {
  if (executor->IsAsync) {
    std::erase(async_executors_, executor);
  } else {
    assert(executor == current_executor_);
    current_executor_ = nullptr;
  }
}

void RequestQueue::Next(const Executor& executor) {
  if (is_disposed_) return;
  LogInfo(executor->IsAsync ? "Asynchronous batch is finished." : "Synchronous batch is finished.");
  Release(executor);
  Process();
}

void RequestQueue::ResendCommands(const Executor& executor, TimeSpan delay) {
  Schedule(delay, [this, executor] {
    if (is_disposed_) return;
    try {
      if (executor->IsAsync) Release(executor);
      PostCommands(executor->Commands, executor->IsAsync);
    } catch (const std::exception&) {
      HandleDesync(std::current_exception());
    }
  });
}

void RequestQueue::UpdateAuthToken(const Executor& executor) {
  LogManager::LogWarning("{0}", Describe("AuthToken may have expired, attempting to refresh..."));
  RequireIdentity("update auth token");
  unsent_batches_.push_front(executor->Commands);
  if (executor->IsAsync) {
    // Resends the batch as a synchronous one. If that is refused too, the token is renewed.
    Next(executor);
    return;
  }
  const auto on_token = [this](CommandCallResult& result) {
    SetAuthKey(AuthUtils::ConsumeToken(result));
    LogInfo("Received tarvo auth token");
  };
  const CommandDescriptor renewal = AuthUtils::GetAuthToken(player_id_, player_secret_, on_token);
  PostCommands({SetUp("UpdateAuthToken", renewal, {})}, /*is_async=*/false);
}

void RequestQueue::HandleDesync(const std::exception_ptr& error) {
  if (is_disposed_) return;
  LogManager::LogWarning("{0}", Describe("The RequestQueue desynced."));
  CancelTimers();
  settings_.ErrorListener(error);
}

void RequestQueue::CancelTimers() {
  Cancel(std::exchange(pending_batch_flush_, 0));
  Cancel(std::exchange(pending_keep_alive_, 0));
}

void RequestQueue::Dispose() {
  if (std::exchange(is_disposed_, true)) return;
  if (current_executor_) std::exchange(current_executor_, nullptr)->Dispose();
  for (const Executor& executor : std::exchange(async_executors_, {})) executor->Dispose();
  open_batch_.clear();
  unsent_batches_.clear();
  CancelTimers();
  LogInfo("RequestQueue was disposed!");
}

void RequestQueue::ScheduleKeepAlive(DateTime last_keep_alive) {
  Cancel(std::exchange(pending_keep_alive_, 0));
  if (!settings_.KeepAliveListener || is_disposed_) return;
  const TimeSpan delay = seconds(settings_.KeepAliveIntervalSeconds) -
                         GetTimeBetween(last_keep_alive, GetServerUtcNow());
  LogInfo("Keep alive scheduled in {0} seconds.", std::chrono::duration<double>(delay).count());
  pending_keep_alive_ = Schedule(delay, [this] { ForceKeepAlive(); });
}

void RequestQueue::ForceKeepAlive() {
  RequireIdentity("perform keep alive");
  if (!settings_.KeepAliveListener) return;
  LogInfo("Client needs keep alive.");
  settings_.KeepAliveListener(player_id_);
}

void RequestQueue::AddStatusHandler(CommandCallback handler, std::function<bool(int32_t)> match) {
  handlers_.push_front({std::move(handler), std::move(match)});
}

CommandCallback RequestQueue::FindStatusHandler(int32_t status) const {
  for (const StatusHandler& handler : handlers_) {
    if (handler.Match(status)) return handler.Handle;
  }
  return nullptr;
}

void RequestQueue::SetPlayerId(std::string player_id) {
  LogInfo("playerId has been changed from '{0}' to '{1}'", player_id_, player_id);
  player_id_ = std::move(player_id);
}

void RequestQueue::SetPlayerSecret(std::string secret) {
  LogInfo("playerSecret has been changed");
  player_secret_ = std::move(secret);
}

void RequestQueue::SetAuthKey(OptionalText key) {
  LogInfo("authKey has been changed");
  auth_key_ = std::move(key);
}

int RequestQueue::GetNumUnsentCommands() const {
  size_t count = open_batch_.size();
  for (const Batch& batch : unsent_batches_) count += batch.size();
  return static_cast<int>(count);
}

bool RequestQueue::IsBlocked() const {
  const auto is_blocking = [](const Batch& batch) {
    return std::ranges::any_of(batch, &CommandCallResult::IsBlocking);
  };
  return (current_executor_ && is_blocking(current_executor_->Commands)) ||
         std::ranges::any_of(unsent_batches_, is_blocking) || is_blocking(open_batch_);
}

DateTime RequestQueue::GetClientUtcNow() { return Pellix::Clock::GetSteadyUtcNow(); }

DateTime RequestQueue::GetServerUtcNow() const {
  const TimeSpan behind = server_time_delta_ + seconds(settings_.InitialClientBufferSeconds);
  return std::max(GetClientUtcNow().AddTicks(-behind.count()), last_queued_time_);
}

void RequestQueue::UpdateServerTimeDelta(DateTime server_timestamp) {
  raw_server_time_ = server_timestamp;
  raw_server_time_delta_ = GetTimeBetween(server_timestamp, GetClientUtcNow());
  // Otherwise `GetServerUtcNow` would stand still after the server's clock was set back.
  last_queued_time_ = std::min(last_queued_time_, server_timestamp);
  const TimeSpan allowed_drift =
      TimeSpan(seconds(settings_.InitialClientBufferSeconds)) / settings_.ClientBufferDeltaFactor;
  if (!server_start_time_) {
    server_start_time_ = last_queued_time_ = server_timestamp;
    server_time_delta_ = raw_server_time_delta_;
  } else if (abs(server_time_delta_ - raw_server_time_delta_) > allowed_drift) {
    server_time_delta_ = raw_server_time_delta_;
  }
}

}  // namespace Corvane::Tarvo::inline Client
