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

/// Controls one battle from its loading to its end; ARCHITECTURE.md describes the steps. A game
/// mode derives from it and implements the virtual steps. The manager is also the payload of
/// `EventId::BattleStateEntered`.
///
/// `battle_manager.cpp` implements entering and leaving; the rest is in
/// `battle_manager_loading.cpp` and `battle_manager_end.cpp`.
class BattleManager : public RunningBattle {
 public:
  static constexpr int SINGLE_PLAYER_NUMBER = 0;
  /// Real seconds.
  static constexpr float END_BATTLE_DELAY = 0.5F;

  ~BattleManager() override;

  // Called by the `BattleState`, between the steps of the simulations.

  virtual void OnEnter();
  /// `on_ready` is called once, when the battle can be shown, or has ended while loading.
  virtual void LoadLevel(std::function<void()> on_ready);
  /// Runs a step of the loading, such as `OnEnter` or `LoadLevel`. If it throws, the battle is left
  /// with an error, since the loading could never complete.
  void TryLoad(const std::function<void()>& step);
  /// Removes everything of the battle, at whatever stage it is. To be called once, after `OnEnter`.
  virtual void OnExit();

  // Joining and loading. The `BattleNetworkManager` calls most of these functions.

  /// `map_cms_id`: the map that the peers play on, which may differ from the expected one.
  void OnConnect(std::string_view map_cms_id);
  void OnReadyToSpawn();
  /// Called if the connection fails, or no player joins in time. A server exits with the code
  /// `why`.
  virtual void OnDisconnect(ExitCode why) { static_cast<void>(why); }
  void SetLocalPlayerLoaded() { loading_.Add(BattleLoading::Hero); }
  void SetAllPlayersLoaded() { loading_.Add(BattleLoading::Players); }

  // The end

  /// Called when the player sees his victory before the battle is decided: he can't give up now.
  void Celebrate() { end_.TryGoOn(BattleEnd::Celebrated); }
  /// Decides the battle, in the authoritative simulation. Only the first call counts: later ones
  /// return false and change nothing.
  bool CompleteMission(MissionCompleteEventInfo& info);
  /// Whether the screen with the results, if there is one, has loaded.
  bool IsEndScreenLoaded() const;
  /// Whether the results have arrived or won't, and their screen, if there is one, has loaded.
  bool IsEndScreenReady() const { return IsEndScreenLoaded() && end_.Has(BattleEnd::Booked); }
  /// After a short delay, disconnects from the peers and stops the player's aiming.
  void RunEndBattleTimer();

  // Called between the simulations' steps, when the prompt to give up opens or closes.
  virtual void OnQuitBattlePromptShown() {}
  virtual void OnQuitBattlePromptClosed(bool quit) { static_cast<void>(quit); }

  /// Whether this device has loaded everything, and doesn't wait for other players any more.
  bool IsReady() const { return loading_.HasAll(); }
  bool IsInPvEBattle() const { return game_mode_ == VantorGameMode::ArenaPvE && IsReady(); }
  /// The opponent's id; empty if there is none.
  static std::string GetOpposingPlayerId();

 protected:
  BattleManager(std::shared_ptr<MapLoader> map_loader, std::shared_ptr<BattleMatchInfo> match_info,
                std::string_view map_cms_id, std::string_view mission_uid);

  // The steps of a game mode, roughly in the order in which they are called.

  /// Must set `game_mode_`.
  virtual void ModeOnEnter() = 0;
  /// The uids of the heroes to spawn for this device's player; none in the arena.
  virtual std::optional<std::span<const std::string>> GetCampaignPlayers() const { return {}; }
  virtual void ModeOnReadyToSpawn() {}
  virtual void ModeOnPlayerSpawned(Entity& player) { static_cast<void>(player); }
  // These measure for how many seconds this device loads and waits. Empty if not measured.
  virtual std::optional<float> FinishLocalPlayerLoadedProfilerRegion() = 0;
  virtual void StartAllPlayersLoadedProfilerRegion() = 0;
  virtual std::optional<float> FinishAllPlayersLoadedProfilerRegion() = 0;
  /// Called when this device has loaded.
  virtual void OnMapViewReady() {}
  virtual void OnAllPlayersLoaded();
  /// Lets the scripts begin, by sending `EventId::MapLoaded` in each simulation.
  virtual void ModeOnReady();
  virtual void ModeOnPlayerDestroyed(Entity& player) { static_cast<void>(player); }
  /// Called by `TellEnd`, before the player is notified. The mode must also set the end to
  /// `BattleEnd::Booked`, once the results have arrived or won't.
  virtual void ModeOnMissionComplete(char winner) = 0;
  /// Creates the screen with the results. If it returns null, the battle is left automatically.
  virtual Ref<IScreen> InitEndScreen(const std::function<void()>& on_close) = 0;
  virtual bool GetIsEndTransitionSuppressed() const { return false; }
  virtual void ModeOnExit() {}

  // For game modes.

  /// Closes the loading screen, if it still waits for the battle.
  void OnBattleStateReady();
  bool IsWaitedFor() const { return on_ready_ != nullptr; }
  /// Whether loading is over, so that the scripts may begin.
  bool HasBegun() const { return loading_.HasBegun(); }
  void CheckReady();
  /// Closes the loading screen and the intro to show the result. False if that was done before.
  bool TryTellPlayer();
  /// Notifies the current simulation of the end. Unless it is a host's server, also shows the
  /// result.
  void TellEnd(MissionCompleteEventInfo& info);
  /// Sets the exit code of a server's process. Does nothing on a device.
  static void SetExitCode(ExitCode code);
  /// The screen with the results; null before and after it is shown.
  const Ref<IScreen>& GetEndScreen() const { return end_screen_; }
  /// Returns the player home, unless a script continues; a server exits. `on_complete` is called
  /// when he has arrived, or at once if a script returns him. Only the first call has an effect.
  void LeaveBattleState(std::function<void()> on_complete);

  const std::shared_ptr<MapLoader> map_loader_;
  /// Null on a server, until a mission's script starts the mission, and once the end is shown.
  std::unique_ptr<BattleIntroCinematicSequence> intro_;
  /// Exists from `OnEnter` to `OnExit`.
  std::unique_ptr<BattleNetworkManager> network_manager_;
  /// Cleared by `OnExit`.
  EventObservers events_;
  /// Binds callbacks that must not run after the battle was left.
  Lifetime stay_;

 private:
  bool HandleDeviceBackButtonPress() const;
  /// Calls `call` in each participating simulation.
  void ForEachSim(const std::function<void(BattleSim&)>& call);
  void OnSimCreate();
  void OnEntityDestroyed(Entity& entity);
  static void SetLocalPlayerCharacter(Entity* entity);

  // Loading
  /// Runs the step by `TryLoad` after `seconds`. `timer`: one of `timers_`.
  void RunLater(TrueTimer& timer, float seconds, std::function<void()> step);
  /// Runs the step at once, unless a load test requests a pause of `seconds`.
  void RunAfter(int32_t seconds, std::function<void()> step);
  void RequestPlayerSelections();
  void OnGetPlayerSelections(PlayerSelections selections);
  void LoadMapAndSimAssets();
  void OnSimAssetsLoaded(bool is_loaded);
  void Spawn();
  /// Logs an error and returns false if there are no characters or no spawn point.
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

  /// The battle's parts in the client's and the server's simulation, in this order.
  std::array<std::unique_ptr<BattleSim>, 2> sims_;
  std::unique_ptr<BattleView> view_;

  std::function<void()> on_ready_;
  std::unique_ptr<LoadTimeWarnings> load_time_warnings_;
  /// For the analytics: something had to be downloaded, which explains a long loading time.
  bool is_cache_miss_ = false;
  bool has_map_dynamic_objects_ = false;
  Subscription back_button_;

  std::unique_ptr<BattleEndSequence> end_sequence_;
  OwnedScreen<IScreen> end_screen_;

  struct Timers {
    TrueTimer LoadStep, CheckViews, PreCheckReady, AllPlayersLoaded, EndBattle, EndMission;
    ViewTimer Begin;
  };
  /// Exists from `OnEnter` to `OnExit`.
  std::optional<Timers> timers_;
};

}  // namespace Vantor
