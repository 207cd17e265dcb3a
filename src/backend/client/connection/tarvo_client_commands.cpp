/*
 * Builds commands, sends them, and holds back actions while a blocking command is unanswered.
 * Commands for the game go through `Send`, which puts them on `request_queue_`, whereas log
 * messages and metrics go to queues of their own. `should_prevent_calls_` stops ordinary commands
 * and postponed actions alike, but creating a command still works after a failure.
 */
#include <utility>

#include "backend/args/log_args.h"
#include "backend/client/connection/desync_report.h"
#include "backend/client/connection/tarvo_client.h"
#include "backend/client/request_queue.h"
#include "backend/player_model_serializer.h"
#include "content/configs/constants.h"
#include "content/configs/settings.h"
#include "core/logging/debug.h"
#include "game/tarvo_helper.h"
#include "player_model/context/shared_context.h"
#include "player_model/game_status.h"
#include "player_model/model/player_model.h"
#include "shared_support/dates.h"
#include "shared_support/hashes.h"

namespace Vantor {

static bool IsBattleServer() { return Settings::GetInstance().IsHeadlessServer; }

CommandDescriptor TarvoClient::CreatePlayerCommand(std::string name, AnyRecord args) const {
  if (!request_queue_) throw ArgumentException("RequestQueue is not initialized");
  if (IsBattleServer()) throw InvalidOperationException("A battle server cannot send " + name);
  // Filled in before the record is moved into the command. An id that the caller has set is kept.
  auto* common = args.As<TarvoShared::PlayerIdArgs>();
  if (common && !common->PlayerId) common->PlayerId = request_queue_->GetPlayerId();
  return CommandDescriptor().SetCommandName(std::move(name)).SetArgs(std::move(args));
}

CommandDescriptor TarvoClient::CreateNewCommand(std::string_view suffix, AnyRecord args) const {
  // This pointer is used after `args` has been moved into the command, so the record must keep its
  // address when an `AnyRecord` is moved.
  auto* checked = args.As<TarvoShared::PlayerIdChecksumArgs>();
  CommandDescriptor command =
      CreatePlayerCommand(Constants::TARVO_AUTH_PREFIX + std::string(suffix), std::move(args));
  CheckArenaRating();
  if (checked) {
    // Throws before the login, so commands with a checksum need a complete one. The hash is taken
    // from the very text that is sent; serializing the account a second time could give another
    // text.
    checked->PlayerData = Tarvo::PlayerModelSerializer::Serialize(*GetPlayerModel());
    checked->Checksum = Portway::SharedUtils::PlayerModelHash(checked->PlayerData);
  }
  return command;
}

CommandDescriptor TarvoClient::CreateNewGuildCommand(std::string_view suffix,
                                                     AnyRecord args) const {
  return CreatePlayerCommand(Constants::GUILD_PREFIX + std::string(suffix), std::move(args));
}

CommandDescriptor TarvoClient::CreateNewCommand2(std::string_view suffix) const {
  if (!request_queue_) throw ArgumentException("RequestQueue is not initialized");
  if (!IsBattleServer()) {
    return CommandDescriptor().SetCommandName(Constants::TARVO_AUTH_PREFIX + std::string(suffix));
  }
  return CommandDescriptor()
      .SetCommandName(Constants::SHARED_KEY_AUTH_PREFIX2 + std::string(suffix))
      .SetSecret(Settings::GetInstance().TarvoSharedSecret2);
}

CommandDescriptor TarvoClient::NewCommandCall() const {
  if (!request_queue_) throw ArgumentException("Request queue can't be null");
  return {};
}

void TarvoClient::Send(const CommandDescriptor& command) {
  const int64_t time = IsBattleServer() ? 0 : TarvoShared::ContextLocator::GetContext().Time;
  // Sends whatever is already queued, so that it doesn't share a batch with this command and its
  // time.
  request_queue_->Flush();
  request_queue_->CallCommand(command, Portway::SharedUtils::DateFromMilliseconds(time));
}

void TarvoClient::CallCommand(const CommandDescriptor& command) {
  // A dropped command doesn't report back, so nobody may rely on its callback to clean up.
  if (!should_prevent_calls_) Send(command);
}

void TarvoClient::CallBlockingCommand(CommandDescriptor command) {
  CallCommand(command.SetBlockingStatus());
  // Locks the input now rather than in the next frame, so that no click comes between.
  ShowState();
}

bool TarvoClient::IsBlocked() const {
  return !should_prevent_calls_ && request_queue_ && request_queue_->IsBlocked();
}

void TarvoClient::CallPotentiallyPostponedAction(std::function<void()> action) {
  if (IsBlocked()) {
    postponed_actions_.push_back(std::move(action));
  } else {
    // Here an exception reaches the caller, while one from a postponed action is logged.
    action();
  }
}

void TarvoClient::RunPostponedActions() {
  // Each action may send a blocking command itself.
  while (!postponed_actions_.empty() && !should_prevent_calls_ && !IsBlocked()) {
    // Taken off the queue before it runs, as the action may postpone others, and one that throws
    // must not run again. If the first of three sends a blocking command, the other two wait for
    // its reply.
    const auto action = std::move(postponed_actions_.front());
    postponed_actions_.pop_front();
    try {
      action();
    } catch (const std::exception&) {
      Debug::LogException(std::current_exception());
    }
  }
}

void TarvoClient::CheckArenaRating() const {
  if (login_.Player && login_.Player->Arena->GetRating() == 0) {
    Debug::LogErrorFormat("ArenaRatingZero playerId={0}", request_queue_->GetPlayerId());
  }
}

void TarvoClient::OnSuccess(const CommandCallResult& result) {
  // Any good response ends the silence, and `ShowState` then removes the notice without waiting
  // for the next frame.
  silence_ = 0;
  ShowState();
  const auto status = static_cast<TarvoShared::GameStatus>(result.GetStatus());
  // The main queue lists `Unsynchronized` as an expected status, so such replies arrive here and
  // not at the error listener.
  if (!IsInitialized() || status != TarvoShared::GameStatus::Unsynchronized) return;
  Debug::LogError(Tarvo::GetDesyncReport(result));
  // Sends the report at once instead of with the next timed batch.
  FlushLog();
}

void TarvoClient::OnKeepAlive(const std::string& player_id) {
  if (!IsInitialized()) return;
  request_queue_->Flush();
  request_queue_->CallCommand(
      CreatePlayerCommand("player.keepAlive", TarvoShared::PlayerIdArgs{player_id}));
}

CommandDescriptor TarvoClient::LogCommand(std::string_view log_level, std::string_view channel,
                                          std::string_view message) const {
  TarvoShared::LogArgs args;
  args.Severity = log_level;
  args.Message = message;
  args.Channel = channel;
  // This command brings the secret of battle servers and gets no player id.
  if (IsBattleServer()) return CreateNewCommand2("log").SetArgs(std::move(args));
  return CreatePlayerCommand("player.log", std::move(args));
}

bool TarvoClient::CanLogTo(const std::shared_ptr<RequestQueue>& queue) const {
  // Limits the memory for messages in an outage, which may last for days.
  constexpr int kMaxUnsent = 1000;
  // `CanLog` comes first because the queue is null until the director has answered. With 999
  // unsent commands one more is accepted, with 1000 none.
  return CanLog() && queue->GetNumUnsentCommands() < kMaxUnsent;
}

void TarvoClient::Log(std::string_view log_level, std::string_view channel,
                      std::string_view message) {
  if (CanLogTo(log_queue_)) log_queue_->TimedCommand(LogCommand(log_level, channel, message));
}

void TarvoClient::LogMetric(const std::string& category, const std::string& type,
                            const std::string& metric, int value) {
  if (!CanLogTo(metric_queue_)) return;
  TarvoShared::LogMetricArgs args;
  args.Source = "Client";
  args.MetricCategory = category;
  args.MetricType = type;
  args.MetricName = metric;
  args.MetricValue = value;
  metric_queue_->TimedCommand(CreatePlayerCommand("player.logMetric", std::move(args)));
}

void TarvoClient::FlushLog() {
  // May be called before the director has answered, when there is no queue, or after `CancelAll`,
  // when it is disposed.
  if (log_queue_ && !log_queue_->IsDisposed()) log_queue_->Flush();
}

}  // namespace Vantor
