#pragma once

#include <memory>
#include <optional>

#include "battle/flow/arena_bot_manager.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/server_figures.h"
#include "core/host/tickers.h"
#include "core/host/timers.h"
#include "game/payloads/mission_payloads.h"

namespace Vantor {

namespace TarvoShared {
struct ArenaEndResult;
}

/// A match of the arena. Where the authoritative simulation runs, this also controls the bot, and
/// reports the result to the backend. A device presents the match, and asks the backend for the
/// rewards.
class ArenaBattleManager final : public BattleManager {
 public:
  ArenaBattleManager(std::shared_ptr<MapLoader> map_loader,
                     const std::shared_ptr<BattleMatchInfo>& match_info);
  ~ArenaBattleManager() override;

  void OnEnter() override;
  void OnDisconnect(ExitCode why) override;

  /// The match's rewards; null until the backend has sent them.
  const std::shared_ptr<TarvoShared::ArenaEndResult>& GetArenaResults() const {
    return arena_results_;
  }

 private:
  void ModeOnEnter() override { game_mode_ = VantorGameMode::ArenaPvP; }
  std::optional<float> FinishLocalPlayerLoadedProfilerRegion() override;
  void StartAllPlayersLoadedProfilerRegion() override;
  std::optional<float> FinishAllPlayersLoadedProfilerRegion() override;
  void OnMapViewReady() override;
  void ModeOnReady() override;
  void ModeOnMissionComplete(char winner) override;
  Ref<IScreen> InitEndScreen(const std::function<void()>& on_close) override;
  void ModeOnExit() override;

  /// Starts the scripts once the match's clock runs. A device receives the clock from its server.
  void TryStartMapScripts();
  void StartMapScripts();
  /// Closes the screen on which the player has waited for his opponent.
  static void CloseSearch();
  /// Where the authoritative simulation runs: pauses all fighters, so that all devices end in the
  /// same state.
  void StopFight();
  static void CompleteMissionEndCommand();
  /// Where the authoritative simulation runs: the remaining player wins, whatever the score. If
  /// nobody is left, the match is called off, unless the script has just decided it.
  void OnClientDisconnected(int32_t player_number);
  void EndWithout(int32_t player_number);
  /// Called when the player closes the game. If this device hosts the match, reports it as lost.
  void GiveUpHostedMatch();
  /// Called on a device when its server has sent the outcome.
  void OnEndSeen(MissionCompleteEventInfo& info);
  void GetResults();
  /// On the server: waits, for a limited time, until all devices have received the outcome and
  /// left.
  void AwaitFarewells();
  void TrackEndResults(std::shared_ptr<TarvoShared::ArenaEndResult> results);

  /// Warns the player while nothing arrives from the server, long before the connection counts as
  /// lost.
  void WatchConnection();

  /// Leaves the battle on a device. `is_disconnected`: the server or the connection has failed;
  /// otherwise the match was called off. Offers another match if this device was still loading or,
  /// in a match that was called off, if any device was.
  void BreakOff(bool is_disconnected);
  /// Reports to the backend that nobody has won.
  void CancelBattle(std::function<void()> then);
  void OfferNextMatch(std::string_view reason);

  TrueFrameTicker start_of_clock_;
  std::optional<ArenaBotManager> bots_;
  std::optional<ServerFigures> figures_;
  TrueTimer departures_;
  /// What the script has decided while `departures_` was running. It only counts if nobody is left.
  std::optional<MissionCompleteEventInfo> late_decision_;
  TrueTimer end_of_fight_;
  TrueFrameTicker farewells_;
  TrueTimer connection_watch_;
  TrueTimer error_timer_;
  std::shared_ptr<TarvoShared::ArenaEndResult> arena_results_;
};

}  // namespace Vantor
