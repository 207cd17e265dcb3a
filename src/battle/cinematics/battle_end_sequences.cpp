/*
 * Runs the stretch between the end of a fight and its results, in one variant that merely waits
 * and one that plays slow motion, a banner and a wipe. `Start` registers for real frame time and
 * takes the main camera, `OnTrueFrameTime` then moves the sequence on, and `Complete` undoes both
 * and sends the closing event. In the cinematic variant, `state_` decides what a frame does, and
 * each step sets it before running a callback or animation. Simulation, view and clock share one
 * time scale here, so any early exit has to put it back to 1.
 */
#include "battle/cinematics/battle_end_sequences.h"

#include <algorithm>

#include "battle/flow/battle_manager.h"
#include "camera_input/camera_manager.h"
#include "core/collections/tuples.h"
#include "core/time/sim_time_engine.h"
#include "core/time/true_time_engine.h"
#include "core/time/view_time_engine.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "game/game_utils.h"
#include "platform/system/clock.h"
#include "screens/hud/hud_screen.h"
#include "screens/results/battle_end_vfx_screen.h"

namespace Vantor {

void BattleEndSequence::Start() {
  // Makes a repeated `Trigger` harmless: the observer is registered and the camera taken once per
  // run.
  if (std::exchange(is_running_, true)) return;
  const auto hud = Service::GetScreenManager().GetScreen<HudScreen>();
  if (!hud || !hud->IsScrimShown()) SendClientEvent(EventId::HudShown, Boxed(false));
  Service::GetTrueTime().RegisterFrameTimeObserver(this);
  GameService::Get().CameraManager->MainWorldCamera.TakeControl();
}

void BattleEndSequence::Stop() {
  // The base destructor calls this even after `Complete`, so the flag keeps the camera from being
  // given back twice.
  if (!std::exchange(is_running_, false)) return;
  Service::GetTrueTime().UnregisterFrameTimeObserver(this);
  GameService::Get().CameraManager->MainWorldCamera.GiveControl();
}

void BattleEndSequence::Complete() {
  // Stops first, so whoever handles the event finds the camera released and `IsRunning` false.
  Stop();
  SendClientEvent(EventId::BattleEndSequenceCompleted);
}

BattleEndEmptySequence::BattleEndEmptySequence(std::function<void()> on_show_end_screen)
    : on_show_end_screen_(std::move(on_show_end_screen)) {
  Start();
}

void BattleEndEmptySequence::OnTrueFrameTime(float) {
  if (!GameService::Get().BattleManager->IsEndScreenReady()) return;
  // Must not be empty, since calling an empty `std::function` throws. It runs once, because
  // `Complete` unregisters the observer in the same frame.
  on_show_end_screen_();
  Complete();
}

BattleEndCinematicSequence::BattleEndCinematicSequence(VantorGameMode game_mode)
    : game_mode_(game_mode), vfx_screen_(CreateScreen<BattleEndVfxScreen>()) {
  // Preloaded here because the banner is not opened until the slow motion has ended.
  Service::GetScreenManager().PreloadAndInstantiateScreen(vfx_screen_, ScreenMode::Vfx);
}

BattleEndCinematicSequence::~BattleEndCinematicSequence() {
  // The base destructor releases the camera afterwards; the banner and the time scale are known
  // only to this class. After `Complete`, or before `Trigger`, there is nothing to undo.
  if (!IsRunning()) return;
  CloseBanner();
  ScaleSystemTime(1);
  // Ends the deeper sound of the slow motion.
  if (state_ == State::SlowTime) SendClientEvent(EventId::BattleCinematicTimeSlowEnded);
}

void BattleEndCinematicSequence::Trigger(std::function<void()> on_show_end_screen,
                                         std::function<void()> on_end_battle,
                                         bool is_pre_cinematic) {
  on_show_end_screen_ = std::move(on_show_end_screen);
  on_end_battle_ = std::move(on_end_battle);
  is_pre_cinematic_ = is_pre_cinematic;
  state_ = State::Ready;
  Start();
}

void BattleEndCinematicSequence::DestroyIfPreCinematic() {
  // A sequence before a cinematic stays in `ShowEndScreen`, still running, until this call
  // finishes it without a wipe.
  if (!is_pre_cinematic_ || !IsRunning()) return;
  ScaleSystemTime(1);
  OnWipeComplete();
}

void BattleEndCinematicSequence::OnTrueFrameTime(float dt) {
  // The slow motion starts with the first frame after `Trigger`, and that frame's `dt` already
  // counts towards it.
  if (state_ == State::Ready) SlowTime();
  if (state_ == State::SlowTime || state_ == State::ShowVictoryOrDefeat) {
    // Real time, so the slowed or frozen clock does not stretch the wait. Overshoot is dropped:
    // with 0.01 s left and a `dt` of 0.03, the next step still gets its full duration.
    end_timer_ -= dt;
    if (end_timer_ > 0) return;
    // `ShowEndScreenOrCinematic` runs a callback, which may destroy this if a cinematic follows.
    return state_ == State::SlowTime ? ShowVictoryOrDefeat() : ShowEndScreenOrCinematic();
  }
  if (is_pre_cinematic_) return;

  const BattleManager& battle = *GameService::Get().BattleManager;
  // The two checks follow each other, so a screen that is both loaded and ready passes through
  // both states in one frame.
  if (state_ == State::ShowEndScreen && battle.IsEndScreenLoaded()) {
    state_ = State::EndScreenLoaded;
    ScaleSystemTime(1);
  }
  if (state_ == State::EndScreenLoaded && battle.IsEndScreenReady()) WipeInForEndScreen();
}

void BattleEndCinematicSequence::SlowTime() {
  state_ = State::SlowTime;
  end_timer_ = GameUtils::GetGameConstantAsFloat(game_mode_ == VantorGameMode::ArenaPvP
                                                     ? "EXIT_TIMESCALE_DURATION_PVP"
                                                     : "EXIT_TIMESCALE_DURATION");
  const float scale = GameUtils::GetGameConstantAsFloat("EXIT_SET_TIMESCALE");
  ScaleSystemTime(scale);
  SendClientEvent(EventId::BattleCinematicTimeSlowStarted, Boxed(scale));
}

void BattleEndCinematicSequence::ShowVictoryOrDefeat() {
  state_ = State::ShowVictoryOrDefeat;
  end_timer_ = GameUtils::GetGameConstantAsFloat("EXIT_UI_DURATION");
  pause_info_.PrepareAllForPause();
  pause_info_.PauseEntities();
  // `state_` has already left `SlowTime`, so the destructor won't send this event a second time.
  SendClientEvent(EventId::BattleCinematicTimeSlowEnded);
  GameService::Get().CameraManager->VfxUICamera.SetEnabled(true);
  // The screen is destroyed if it could not be set up.
  if (vfx_screen_) vfx_screen_->Open(ScreenMode::Vfx);
}

void BattleEndCinematicSequence::ShowEndScreenOrCinematic() {
  state_ = State::ShowEndScreen;
  ScaleSystemTime(is_pre_cinematic_ ? 1 : 0);
  // The callback is moved into a temporary that outlives the call, even if the call destroys this
  // object. State and time scale are set beforehand, as no member may be touched afterwards.
  std::exchange(on_show_end_screen_, nullptr)();
}

void BattleEndCinematicSequence::WipeInForEndScreen() {
  state_ = State::WipeInForEndScreen;
  std::exchange(on_end_battle_, nullptr)();
  // Without a screen there is no animation to report its end, so the sequence would never
  // complete.
  if (!vfx_screen_) return OnWipeComplete();
  vfx_screen_->PlayWipeInAnimation([this] { OnWipeComplete(); });
}

void BattleEndCinematicSequence::OnWipeComplete() {
  state_ = State::Complete;
  CloseBanner();
  Complete();
}

void BattleEndCinematicSequence::CloseBanner() {
  vfx_screen_.Reset();
  GameService::Get().CameraManager->VfxUICamera.SetEnabled(false);
}

void BattleEndCinematicSequence::ScaleSystemTime(float scale) {
  // The current simulation is that of the calling script or, between steps, the client's.
  Service::GetSim().GetSimTime().ScaleTime(scale);
  Service::GetView().GetViewTime().ScaleTime(scale);
  Clock::SetTimeScale(scale);
}

}  // namespace Vantor
