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

#include "backend/client/basic_scheduler.h"
#include "backend/client/command.h"
#include "core/logging/log_appender.h"
#include "game/event_observers.h"
#include "platform/scenes/routine.h"
#include "platform/system/subscription.h"

namespace Corvane::Tarvo::inline Client {
class RequestQueue;
}

namespace Vantor {

namespace TarvoShared {
struct GuildInfo;
struct PlayerModel;
}  // namespace TarvoShared

using Corvane::Tarvo::AnyRecord;
using Corvane::Tarvo::CommandCallResult;
using Corvane::Tarvo::CommandDescriptor;
using Corvane::Tarvo::RequestQueue;
using Corvane::Tarvo::UnexpectedStatusException;

/// The game's one connection to its backend: `GameService::Get().TarvoClient`. In the frames after
/// its construction it asks the director for the servers, creates an account if the device has
/// none, and logs in; a battle server sends "external2.battle.init" instead. Most failures show a
/// dialog, or end a battle server.
///
///     CommandDescriptor command = client.CreateNewCommand("character.rankUp", std::move(args));
///     client.CallCommand(command.SetCallback([](CommandCallResult& result) { … }));
class TarvoClient final : public Pellix::ILogMetrics {
 public:
  TarvoClient();
  TarvoClient(const TarvoClient&) = delete;
  TarvoClient& operator=(const TarvoClient&) = delete;
  ~TarvoClient();

  /// Null while no client exists.
  static TarvoClient* GetInstance();
  static const char* GetDeviceType() { return "a"; }

  /// Whether ending the game now loses no command sent after the login and no flushed log message.
  bool HasSentEverything() const;
  /// For a reload: drops all commands without calling back, and sends no more.
  void CancelAll();

  // In this order: the director has answered, the auth token is set, the login is complete.
  bool IsInitialized() const { return stage_ >= Stage::Initialized; }
  bool IsAuthUpdated() const { return stage_ >= Stage::AuthUpdated; }
  bool IsLoggedIn() const { return stage_ == Stage::LoggedIn; }

  // The results of the login. These throw `ArgumentException` unless `IsLoggedIn`.

  /// Null on a battle server. Replies replace it at any time, so get it again for each use.
  std::shared_ptr<TarvoShared::PlayerModel> GetPlayerModel() const { return GetLogin().Player; }
  /// Null if the player, at the last login, neither had an alliance nor had asked to join one.
  std::shared_ptr<TarvoShared::GuildInfo> GetGuildInfo() const { return GetLogin().Guild; }
  /// The player's rank in the arena; 0 until a reply has contained it.
  int32_t GetPlayerRank() const { return GetLogin().Rank; }
  int32_t GetManifestVersion() const { return GetLogin().ManifestVersion; }
  const std::string& GetManifestPath() const { return GetLogin().ManifestPath; }
  const std::string& GetPlatformManifestPath() const { return GetLogin().PlatformManifestPath; }
  const std::string& GetContentBaseUrl() const { return GetLogin().ContentBaseUrl; }
  const std::vector<std::string>& GetPatches() const { return GetLogin().Patches; }

  void UpdatePlayerModel(std::shared_ptr<TarvoShared::PlayerModel> player);
  /// For a game that stays open overnight: starts the player's new day as a restart would.
  void LogInAgain() { CallBlockingCommand(CreateLogin()); }
  void UpdatePlayerRank(int32_t rank) { login_.Rank = rank; }

  // These create commands. They throw until the director has answered, and the first two always do
  // on a battle server. A missing player id in the arguments is filled in.

  /// The command's name is "player." and the suffix. A checksum in the arguments is computed from
  /// the account as it is now, so change the account first.
  CommandDescriptor CreateNewCommand(std::string_view suffix, AnyRecord args) const;
  /// The command's name is "guild." and the suffix.
  CommandDescriptor CreateNewGuildCommand(std::string_view suffix, AnyRecord args) const;
  /// The command's name is "player." and the suffix. On a battle server it begins with "external2."
  /// instead, and the command has the secret of such servers.
  CommandDescriptor CreateNewCommand2(std::string_view suffix) const;
  CommandDescriptor NewCommandCall() const;

  // These send each command in a batch of its own, with the time of the `SharedContext`, or 0 on a
  // battle server. After the connection has failed, commands are dropped.

  void CallCommand(const CommandDescriptor& command);
  /// Blocks the player's input until the reply arrives, or nothing has been answered for 6 seconds.
  void CallBlockingCommand(CommandDescriptor command);

  /// Whether a blocking command is unanswered, whose reply may change the account.
  bool IsBlocked() const;
  /// Runs the action at once, or after the replies to all blocking commands. That may take hours,
  /// so an action that recurs must check `IsBlocked` and try again later instead.
  void CallPotentiallyPostponedAction(std::function<void()> action);

  // These send to the logger, some seconds later. Messages are dropped before the authentication,
  // after the logger has failed, and while too many are unsent.

  void Log(std::string_view log_level, std::string_view channel, std::string_view message);
  /// Throws `InvalidOperationException` on a battle server that is logged in.
  void LogMetric(const std::string& category, const std::string& type, const std::string& metric,
                 int value) override;

  void FlushLog();

  // Null until the director has answered.
  const std::shared_ptr<RequestQueue>& GetRequestQueue() const { return request_queue_; }
  const std::shared_ptr<RequestQueue>& GetLogRequestQueue() const { return log_queue_; }
  /// Runs in real time, from the director's answer until `CancelAll`.
  Corvane::Tarvo::BasicScheduler& GetScheduler() { return matchmaking_scheduler_; }

 private:
  /// In the order in which they are reached, except for `Cancelled`, which is the last.
  enum class Stage { Cancelled, New, Initialized, AuthUpdated, LoggedIn };
  struct Login {
    std::shared_ptr<TarvoShared::PlayerModel> Player;
    std::shared_ptr<TarvoShared::GuildInfo> Guild;
    int32_t Rank = 0;
    int32_t ManifestVersion = 0;
    std::string ManifestPath;
    std::string PlatformManifestPath;
    std::string ContentBaseUrl;
    std::vector<std::string> Patches;
  };

  const Login& GetLogin() const;

  // tarvo_client.cpp: frames and failures
  Pellix::Routine Run();
  void AdvanceQueues(Corvane::Tarvo::TimeSpan delta);
  void MeasureSilence(double seconds);
  /// Blocks the input, or shows the outage notice, as the state of the connection requires.
  void ShowState();
  void OnRequestQueueError(const std::exception_ptr& error);
  void OnDirectorError(const std::exception_ptr& error);
  void PreventCalls();

  // tarvo_client_login.cpp
  void AskDirector();
  void OnDirectorResult(CommandCallResult& result);
  void BuildQueues();
  void OnNewPlayer(const std::exception_ptr& error);
  void Authenticate(const std::string& player_id, const std::string& secret);
  void UpdateAuthToken(const std::exception_ptr& error);
  CommandDescriptor CreateLogin();
  void OnPlayerLoginFinish(CommandCallResult& result);
  void InitHeadless();
  void OnHeadlessInitFinish(CommandCallResult& result);
  void TakeContent(const auto& result);

  // tarvo_client_commands.cpp
  CommandDescriptor CreatePlayerCommand(std::string name, AnyRecord args) const;
  CommandDescriptor LogCommand(std::string_view log_level, std::string_view channel,
                               std::string_view message) const;
  bool CanLog() const { return IsAuthUpdated() && is_logging_enabled_; }
  bool CanLogTo(const std::shared_ptr<RequestQueue>& queue) const;
  void Send(const CommandDescriptor& command);
  void CheckArenaRating() const;
  void RunPostponedActions();
  void OnSuccess(const CommandCallResult& result);
  void OnKeepAlive(const std::string& player_id);

  std::shared_ptr<RequestQueue> director_queue_;
  std::shared_ptr<RequestQueue> request_queue_;
  std::shared_ptr<RequestQueue> log_queue_;
  std::shared_ptr<RequestQueue> metric_queue_;
  Corvane::Tarvo::BasicScheduler matchmaking_scheduler_;

  Login login_;
  Stage stage_ = Stage::New;
  bool is_logging_enabled_ = true;
  bool should_prevent_calls_ = false;

  std::deque<std::function<void()>> postponed_actions_;

  /// How many seconds commands, or the player on the title screen, have waited for any response. A
  /// temporary failure doesn't count as a response.
  double silence_ = 0;
  bool is_input_held_ = false;
  /// While set, a notice says that the backend does not answer.
  std::optional<Pellix::Subscription> outage_;

  EventObservers events_;
  Pellix::Subscription missed_defeats_;
  /// Briefly delays the end of the game for `HasSentEverything`.
  Pellix::Subscription end_;
  Pellix::OwnedRoutine frames_;
};

}  // namespace Vantor
