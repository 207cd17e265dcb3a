#pragma once

#include <array>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "core/host/timers.h"
#include "game/event_observers.h"
#include "game/exit_code.h"
#include "match/battle_end.h"
#include "match/running_battle.h"
#include "platform/system/lifetime.h"
#include "platform/system/subscription.h"
#include "ui/framework/screen_manager.h"

namespace Pellix {
class Entity;
}

namespace Vantor {

class BattleEndSequence;
class BattleIntroCinematicSequence;
class BattleNetworkManager;
class BattleSim;
class BattleView;
class LoadTimeWarnings;
class MapLoader;
struct MissionCompleteEventInfo;

/// Leads one battle from its loading to its end; ARCHITECTURE.md tells the way. A game mode derives
/// from it and fills in the virtual steps. Goes with `EventId::BattleStateEntered`.
///
/// Its three jobs have a source each: entering and leaving, `_loading` and `_end`.
class BattleManager : public RunningBattle {
 public:
  static constexpr int SINGLE_PLAYER_NUMBER = 0;
  /// Real seconds.
  static constexpr float END_BATTLE_DELAY = 0.5F;

  ~BattleManager() override;

  // For the `BattleState`, in this order, between the steps of the simulations.

  virtual void OnEnter();
  /// `on_ready` comes once, when there is something to show, or nothing more to wait for.
  virtual void LoadLevel(std::function<void()> on_ready);
  /// Leaves nothing of the battle behind, wherever it stood. Only after `OnEnter`, and once.
  virtual void OnExit();

  // For the `BattleNetworkManager`.

  /// The map is the one that the peers play on, which may not be the expected one.
  void OnConnect(std::string_view map_cms_id);
  void OnReadyToSpawn();
  /// The peers are gone, or have never come. `why`: for whoever has started the server.
  virtual void OnDisconnect(ExitCode why) { static_cast<void>(why); }
  void SetLocalPlayerLoaded() { loading_.Add(BattleLoading::Hero); }
  void SetAllPlayersLoaded() { loading_.Add(BattleLoading::Players); }

  // The end

  /// From now on the player can't give up his victory.
  void Celebrate() { end_.TryGoOn(BattleEnd::Celebrated); }
  /// In the simulation that decides. Only the first decision counts: false for any other, which
  /// changes nothing.
  bool CompleteMission(MissionCompleteEventInfo& info);
  /// Whether the screen with the results, if there is one, could be seen.
  bool IsEndScreenLoaded() const;
  /// Whether the results are in, too.
  bool IsEndScreenReady() const { return IsEndScreenLoaded() && end_.Has(BattleEnd::Booked); }
  /// After a short while peers and the player's fingers no longer reach the battle.
  void RunEndBattleTimer();

  // The question whether the player wants to give up. Between the steps of the simulations.
  virtual void OnQuitBattlePromptShown() {}
  virtual void OnQuitBattlePromptClosed(bool quit) { static_cast<void>(quit); }

  /// All have loaded all.
  bool IsReady() const { return loading_.HasAll(); }
  bool IsInPvEBattle() const { return game_mode_ == VantorGameMode::ArenaPvE && IsReady(); }
  /// Empty if there is nobody but this device's player.
  static std::string GetOpposingPlayerId();

 protected:
  BattleManager(std::shared_ptr<MapLoader> map_loader, std::shared_ptr<BattleMatchInfo> match_info,
                std::string_view map_cms_id, std::string_view mission_uid);

  // The steps of a mode, in the order in which they come. Those that do nothing here are a mode's
  // chance to add something, whether or not one does so today.

  /// Must set `game_mode_`.
  virtual void ModeOnEnter() = 0;
  /// The team to spawn for the player of this device; none if players join over the network.
  virtual std::optional<std::span<const std::string>> GetCampaignPlayers() const { return {}; }
  virtual void ModeOnReadyToSpawn() {}
  virtual void ModeOnPlayerSpawned(Entity& player) { static_cast<void>(player); }
  // The times that this device has taken to load and has waited for others, if they are measured.
  virtual std::optional<float> FinishLocalPlayerLoadedProfilerRegion() = 0;
  virtual void StartAllPlayersLoadedProfilerRegion() = 0;
  virtual std::optional<float> FinishAllPlayersLoadedProfilerRegion() = 0;
  /// This device has loaded.
  virtual void OnMapViewReady() {}
  virtual void OnAllPlayersLoaded();
  /// Lets the scripts begin, by `EventId::MapLoaded` in each simulation.
  virtual void ModeOnReady();
  virtual void ModeOnPlayerDestroyed(Entity& player) { static_cast<void>(player); }
  /// In each simulation that takes part, before the player is told. Bringing the end to
  /// `BattleEnd::Booked`, once the results are in, is also up to the mode.
  virtual void ModeOnMissionComplete(char winner) = 0;
  /// The screen with the results. Without one the battle is left by itself.
  virtual Ref<IScreen> InitEndScreen(const std::function<void()>& on_close) = 0;
  virtual bool GetIsEndTransitionSuppressed() const { return false; }
  virtual void ModeOnExit() {}

  // What modes may use.

  /// Lets the loading screen go, if it still waits for the battle.
  void OnBattleStateReady();
  bool IsWaitedFor() const { return on_ready_ != nullptr; }
  /// The scripts have been let go.
  bool HasBegun() const { return loading_.HasBegun(); }
  void CheckReady();
  /// From now on the player is told how it has ended, and nothing leads him into the fight any
  /// more. False if that has begun before.
  bool TryTellPlayer();
  /// In each simulation that takes part: its systems, and then the player, hear who has won.
  void TellEnd(MissionCompleteEventInfo& info);
  /// With which a server ends.
  void SetExitCode(ExitCode code) { exit_code_ = code; }
  /// Null before and after it is shown.
  const Ref<IScreen>& GetEndScreen() const { return end_screen_; }
  /// Home; a server quits. `on_complete` comes when the player is there. Only the first call
  /// counts.
  void LeaveBattleState(std::function<void()> on_complete);

  const std::shared_ptr<MapLoader> map_loader_;
  /// Null where nobody watches, and when the player has been told of the end.
  std::unique_ptr<BattleIntroCinematicSequence> intro_;
  /// From `OnEnter` to `OnExit`.
  std::unique_ptr<BattleNetworkManager> network_manager_;
  /// They end with `OnExit`.
  EventObservers events_;
  /// For answers that may come once the battle has been left.
  Lifetime stay_;
  BattleEnd end_;

 private:
  bool HandleDeviceBackButtonPress() const;
  /// In each simulation that takes part.
  void ForEachSim(const std::function<void(BattleSim&)>& call);
  void OnSimCreate();
  void OnEntityDestroyed(Entity& entity);
  static void SetLocalPlayerCharacter(Entity* entity);

  // Loading
  /// At once, unless a load test asks for a pause of so many seconds.
  void RunAfter(int32_t seconds, std::function<void()> step);
  void RequestPlayerSelections();
  void OnGetPlayerSelections(PlayerSelections selections);
  void LoadMapAndSimAssets();
  void OnSimAssetsLoaded(bool is_loaded);
  /// False, with the reason in the log, if there is nobody or no place.
  static bool SpawnPlayer(std::span<const std::string> character_uids);
  void FinishSimLoadAndLoadView();
  void OnViewAssetsLoaded();
  void CheckViews();
  void OnPlayerSpawned(Entity& player);
  void OnCannotLoad();

  // The end
  void ShowEnd(const MissionCompleteEventInfo& info);
  void DisplayEndScreen(bool has_screen);
  void OnBattleEndSequenceCompleted();
  void RunEndMissionTimer();
  void EndBattle();
  void Leave(std::function<void()> on_complete);

  /// The client's and the server's.
  std::array<std::unique_ptr<BattleSim>, 2> sims_;
  std::unique_ptr<BattleView> view_;

  std::function<void()> on_ready_;
  std::unique_ptr<LoadTimeWarnings> load_time_warnings_;
  /// For the log: loading has taken so long because something had to be downloaded.
  bool is_cache_miss_ = false;
  bool has_map_dynamic_objects_ = false;
  Subscription back_button_;

  std::unique_ptr<BattleEndSequence> end_sequence_;
  OwnedScreen<IScreen> end_screen_;
  ExitCode exit_code_ = ExitCode::Ok;

  struct Timers {
    TrueTimer LoadStep, CheckViews, PreCheckReady, AllPlayersLoaded, EndBattle, EndMission;
  };
  /// From `OnEnter` to `OnExit`.
  std::optional<Timers> timers_;
};

}  // namespace Vantor
