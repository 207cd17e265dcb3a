/*
 * Runs a change of state as a chain of callbacks in which each step starts the next.
 * TransitionToState wipes to the loading screen or skips that, SwitchState enters the state, its
 * readiness leads to OnAssetsUnloaded, and the last wipe ends in OnWipeInEnd. In between,
 * is_transitioning_ is set and input is disabled, and OnWipeInEnd must undo both. EnterHome is a
 * shorter path that shares only Enter and the start of the last wipe.
 */
#include "battle/states/state_transitioner.h"

#include "analytics/analytics.h"
#include "assets/unused_assets.h"
#include "battle/states/battle_state.h"
#include "camera_input/camera_manager.h"
#include "camera_input/input_manager.h"
#include "content/configs/constants.h"
#include "core/logging/debug.h"
#include "core/utils/sim_rand.h"
#include "game/fatal_error.h"
#include "game/game_service.h"
#include "screens/base/loading_screens.h"
#include "ui/framework/screen_manager.h"

namespace Vantor {

/// Null after the start-up.
static Ref<TitleScreen> GetTitleScreen() {
  return Service::GetScreenManager().GetScreen<TitleScreen>();
}

static void CloseTitleScreen() {
  Service::GetScreenManager().CloseScreen(GetTitleScreen(), /*destroy=*/true);
}

StateTransitioner::StateTransitioner() {
  // The flag is never cleared, so after the start of a reload this object begins no further
  // transition.
  events_.OnClient(EventId::GameReloadStarted, [this] { is_game_reloading_ = true; });
}

std::function<void()> StateTransitioner::Guard(std::function<void()> step) {
  // Both conditions are tested when the step runs, not when it is wrapped, so a reload also stops
  // steps that are already waiting in a timer or a wipe.
  return [self = Ref<StateTransitioner>(this), step = std::move(step)] {
    if (self && !self->is_game_reloading_) step();
  };
}

bool StateTransitioner::IsNextStatePvPBattle() const {
  const auto* battle = dynamic_cast<const BattleState*>(GetNextState());
  return battle && battle->GetGameMode() == VantorGameMode::ArenaPvP;
}

void StateTransitioner::TransitionToState(std::shared_ptr<IState> state,
                                          std::function<void()> on_complete,
                                          bool is_wipe_suppressed) {
  // Must come before IncDisable: an ignored call has no OnWipeInEnd that would enable the input
  // again.
  if (is_game_reloading_ || is_transitioning_) return;
  is_transitioning_ = true;
  is_wipe_suppressed_ = is_wipe_suppressed;
  // Set before any wipe, because the choice of loading screen and the length of the wipe depend on
  // the next state.
  next_state_ = std::move(state);
  on_complete_ = std::move(on_complete);
  script_wipe_.Clear();
  Service::GetUserInput().IncDisable();

  // The title is a loading screen already.
  if (is_wipe_suppressed || GetTitleScreen()) {
    // A timer of zero seconds, and not a direct call, keeps the change of state out of the
    // caller's step.
    switch_timer_.Start(0, Guard([this] { SwitchState(/*has_wiped_out=*/false); }));
  } else {
    WipeOut();
  }
}

void StateTransitioner::CreateLoadingScreens(const Ref<IScreen>& arena_screen) {
  arena_transition_screen_ = arena_screen;
  transition_screen_ = Ref<IScreen>(CreateScreen<TransitionScreen>());
  Service::GetScreenManager().PreloadAndInstantiateScreen(transition_screen_,
                                                          ScreenMode::Transition);
}

void StateTransitioner::Enter(const std::shared_ptr<IState>& state,
                              std::function<void()> on_ready) {
  // Must precede the entering: a state such as the home calls back at once, and the callback
  // resets this.
  haste_.emplace();
  const bool is_entered = Debug::Guard([&] {
    // The state is made current first and only then asked to report when it is ready.
    Service::GetStateMachine()->SetState(state);
    state->NotifyWhenReady(Guard(std::move(on_ready)));
  });
  if (is_entered) return;
  haste_.reset();
  FailFatally(FatalErrorEnum::StartupTask, "The game's next state could not be entered");
}

void StateTransitioner::EnterHome() {
  // Input and is_transitioning_ are untouched on this path, so its wipe ends with
  // CloseTitleScreen. OnWipeInEnd would enable input that was never disabled here.
  Enter(create_home_(), [this] {
    haste_.reset();
    constexpr float kUpwards = 90;
    CameraManager& cameras = *GameService::Get().CameraManager;
    cameras.WipeCamera.StartLinearWipe({.From = cameras.GetLoadCameras(),
                                        .To = cameras.GetMenuCameras(),
                                        .Time = Constants::LINEAR_WIPE_TIME,
                                        .OnStart = Guard([this] { OnWipeInStart(nullptr); }),
                                        .OnComplete = Guard(CloseTitleScreen)},
                                       kUpwards);
  });
}

void StateTransitioner::ShowTransitionScreen(bool show) const {
  // The answer depends on next_state_, which stays the same during a transition, so the screen
  // that was shown is also the one that gets hidden.
  const bool is_arena = arena_transition_screen_ && IsNextStatePvPBattle();
  const Ref<IScreen> screen = is_arena ? arena_transition_screen_ : transition_screen_;
  if (screen) dynamic_cast<ITransitionScreen&>(*screen).ShowTransitionScreen(show);
}

void StateTransitioner::WipeOut() {
  ShowTransitionScreen(true);
  constexpr int kDirections = 8;
  // Picks a multiple of 45 degrees; a draw of 3 gives 135. It uses the view's random numbers,
  // because a draw from the simulation's would change the state that peers compare.
  wipe_angle_ = 360.0F / kDirections *
                static_cast<float>(Service::GetView().GetViewRand().RangeInt(0, kDirections));

  CameraManager& cameras = *GameService::Get().CameraManager;
  // The old state is still current here, and its cameras are the ones to wipe away from.
  const bool is_in_battle =
      dynamic_cast<const BattleState*>(Service::GetStateMachine()->GetCurrentState()) != nullptr;
  CameraSet from = is_in_battle ? cameras.GetFromBattleCameras() : cameras.GetMenuCameras();
  // A player may give up during a cinematic, whose subtitles would stay on the loading screen.
  from.push_back(cameras.CinematicUICamera.GetCam());
  cameras.WipeCamera.StartLinearWipe(
      {.From = std::move(from),
       .To = cameras.GetLoadCameras(),
       .Time = IsNextStatePvPBattle() ? PVP_WIPE_IN_DELAY : Constants::LINEAR_WIPE_TIME,
       .OnStart = Guard([] { SendClientEvent(EventId::WipeOutStarted); }),
       .OnComplete = Guard([this] { SwitchState(/*has_wiped_out=*/true); })},
      wipe_angle_);
}

void StateTransitioner::SwitchState(bool has_wiped_out) {
  Enter(next_state_, [this] { UnusedAssets::Unload(Guard([this] { OnAssetsUnloaded(); })); });
  // Sent after the call that enters the state, and only if there was a wipe.
  if (has_wiped_out) SendClientEvent(EventId::WipeOutComplete);
}

void StateTransitioner::OnAssetsUnloaded() {
  haste_.reset();
  // Without the automatic wipe, the chain pauses here until the script's events call OnWipeInStart
  // and OnWipeInEnd.
  Analytics::LogKpi(KpiId::MemoryUsageHeapSizeLogObject);
  // A script may even have ended the transition already.
  if (!is_transitioning_ || !IsNextStateTransitionWipeEnabled()) return;

  CameraManager& cameras = *GameService::Get().CameraManager;
  const auto source = cameras.GetLoadCameras();
  const auto target =
      IsNextState<BattleState>() ? cameras.GetToBattleCameras() : cameras.GetMenuCameras();
  if (is_wipe_suppressed_) {
    // No wipe swaps the cameras in this case, so it is done by hand, and both ends of the wipe
    // follow at once.
    for (const auto& camera : source) camera->SetEnabled(false);
    for (const auto& camera : target) camera->SetEnabled(true);
    OnWipeInStart(nullptr);
    return OnWipeInEnd();
  }
  // Runs opposite to the first wipe: after 135 degrees it uses 315.
  cameras.WipeCamera.StartLinearWipe({.From = source,
                                      .To = target,
                                      .Time = Constants::LINEAR_WIPE_TIME,
                                      .OnStart = Guard([this] { OnWipeInStart(nullptr); }),
                                      .OnComplete = Guard([this] { OnWipeInEnd(); })},
                                     wipe_angle_ + 180);
}

void StateTransitioner::SetNextStateTransitionWipeEnabled(bool is_enabled) {
  // The observers themselves are the flag: while there are any, the automatic wipe is off.
  // Clearing them first turns it on again, and keeps repeated calls from observing twice.
  script_wipe_.Clear();
  if (is_enabled || !is_transitioning_) return;
  script_wipe_.OnSim(EventId::ScriptWipeStarted, [this](Object* cookie) {
    // Only the first start counts. The observer of the completion remains, so the automatic wipe
    // stays off.
    script_wipe_.Remove(EventId::ScriptWipeStarted);
    // Guard wraps only steps without arguments, so the reload is tested here by hand to pass the
    // cookie on.
    if (!is_game_reloading_) OnWipeInStart(cookie);
  });
  script_wipe_.OnSim(EventId::ScriptWipeCompleted, Guard([this] { OnWipeInEnd(); }));
}

void StateTransitioner::OnWipeInStart(Object* cookie) {
  Service::GetClientEventManager().SendEvent(EventId::WipeInStarted, cookie);
}

void StateTransitioner::OnWipeInEnd() {
  script_wipe_.Clear();
  CloseTitleScreen();
  ShowTransitionScreen(false);
  // Cleared before the callback, so that on_complete_ may start the next transition.
  is_transitioning_ = false;
  Service::GetUserInput().DecDisable();
  // The member is emptied before the call, so a callback that a new transition stores in it isn't
  // lost.
  if (on_complete_) Debug::Guard(std::exchange(on_complete_, nullptr));
  SendClientEvent(EventId::WipeInFinished);
}

}  // namespace Vantor
