#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <typeinfo>
#include <utility>

#include "core/host/timers.h"
#include "core/states/state_machine.h"
#include "game/event_observers.h"
#include "platform/scenes/application.h"
#include "ui/framework/screen_manager.h"

namespace Vantor {

/// Changes the application's state behind a loading screen: input off, a wipe to that screen, the
/// change, a wipe to the new state when that is ready, input on. A reload of the game stops all
/// changes.
class StateTransitioner final : public EngineObject {
 public:
  /// Real seconds. The arena's loading screen is already open, and needs no wipe.
  static constexpr float PVP_WIPE_IN_DELAY = 0;

  StateTransitioner();

  /// Sets how the state between battles is created. To be called before any transition, and not on
  /// a server, which has no such state.
  void SetHome(std::function<std::shared_ptr<IState>()> create_home) {
    create_home_ = std::move(create_home);
  }

  /// The state changes later, so scripts may call this within a step. During another transition or
  /// a reload, the call is ignored, and `on_complete` with it.
  void TransitionToState(std::shared_ptr<IState> state, std::function<void()> on_complete = {},
                         bool is_wipe_suppressed = false);
  void GoHome(std::function<void()> on_complete) {
    TransitionToState(create_home_(), std::move(on_complete));
  }
  /// To be called on a device, before the first transition. `arena_screen`, which must also be an
  /// `ITransitionScreen`, is the loading screen of the arena's matches.
  void CreateLoadingScreens(const Ref<IScreen>& arena_screen);
  /// For the start-up, behind the title screen: changes the state at once, and wipes the title
  /// screen away when the home is ready. Doesn't count as a transition, and doesn't change input.
  void EnterHome();
  bool IsTransitioning() const { return is_transitioning_; }
  /// Whether the running transition uses the wipe camera. Any other wipe would interrupt the
  /// transition, and leave the player behind the loading screen.
  bool NeedsWipeCamera() const {
    return is_transitioning_ && !is_wipe_suppressed_ && IsNextStateTransitionWipeEnabled();
  }

  /// If false, a script of the current simulation must perform the last wipe of the running
  /// transition, and send `ScriptWipeStarted` and `ScriptWipeCompleted`.
  void SetNextStateTransitionWipeEnabled(bool is_enabled);
  bool IsNextStateTransitionWipeEnabled() const { return script_wipe_.IsEmpty(); }

  /// The target of the running or last transition; null before the first.
  const IState* GetNextState() const { return next_state_.get(); }
  template <class T>
  bool IsNextState() const {
    const IState* next = GetNextState();
    return next && typeid(*next) == typeid(T);
  }
  bool IsNextStatePvPBattle() const;

  /// The screen on which players search for an opponent, which stays until their match begins. Null
  /// on a server.
  Ref<IScreen> GetArenaTransitionScreen() const { return arena_transition_screen_; }

 private:
  /// Shows or hides the loading screen, which is a different one for arena matches.
  void ShowTransitionScreen(bool show) const;
  /// Enters the state. If that fails, the player gets an error and the game reloads, since
  /// otherwise the loading screen would stay.
  void Enter(const std::shared_ptr<IState>& state, std::function<void()> on_ready);
  void WipeOut();
  void SwitchState(bool has_wiped_out);
  void OnAssetsUnloaded();
  void OnWipeInStart(Object* cookie);
  void OnWipeInEnd();
  /// Wraps a step, which is skipped if this object was destroyed or the game reloads.
  std::function<void()> Guard(std::function<void()> step);

  std::function<std::shared_ptr<IState>()> create_home_;
  // Null on a server.
  OwnedScreen<IScreen> transition_screen_;
  OwnedScreen<IScreen> arena_transition_screen_;
  std::shared_ptr<IState> next_state_;
  std::function<void()> on_complete_;
  /// Raises the frame rate from the change of state until the new state is ready.
  std::optional<Application::Haste> haste_;
  float wipe_angle_ = 0;
  bool is_transitioning_ = false;
  bool is_wipe_suppressed_ = false;
  bool is_game_reloading_ = false;
  TrueTimer switch_timer_;
  EventObservers events_;
  EventObservers script_wipe_;
};

}  // namespace Vantor
