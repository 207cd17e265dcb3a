/*
 * Plays the opening of a battle: the camera glides from an offset pose to its normal place while
 * the hero walks in, and an intro screen may cover the scene. `Trigger` either starts the
 * animations or reports the scene as presentable at once, then opens the screen unless that is
 * delayed. `OnViewFrameTime` drives the glide between `from_` and `to_`, and the closing of the
 * screen leads to `OnIntroScreenComplete`, which returns the camera and the HUD. Glide and screen
 * end independently, so either may come first.
 */
#include "battle/cinematics/battle_intro_cinematic_sequence.h"

#include <algorithm>

#include "camera_input/camera_manager.h"
#include "content/records/mission_model.h"
#include "core/collections/tuples.h"
#include "core/logging/debug.h"
#include "core/time/view_time_engine.h"
#include "core/utils/easing.h"
#include "core/utils/math_utils.h"
#include "entities/movement/location.h"
#include "entities/movement/movement_sim_component.h"
#include "entities/movement/movement_view_component.h"
#include "entities/nodes/node_movement_component.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "game/game_utils.h"
#include "platform/math/trigonometry.h"
#include "screens/hud/overlays/countdown_screens.h"
#include "screens/hud/overlays/mission_intro_screen.h"

namespace Vantor {

static MainCamera& GetIntroCamera() { return GameService::Get().CameraManager->MainWorldCamera; }

BattleIntroCinematicSequence::BattleIntroCinematicSequence(const MissionModels& missions,
                                                           std::function<void()> on_presentable,
                                                           const BattleIntroOptions& options)
    : options_(options), on_presentable_(std::move(on_presentable)) {
  // Without a primary mission, `mission_` stays null and is passed on to the briefing screen as
  // such.
  const auto primary =
      std::ranges::find_if(missions, [](const auto& mission) { return mission->IsPrimaryMission; });
  if (primary != missions.end()) mission_ = *primary;
  if (!options_.SuppressIntroScreen) CreateIntroScreen();
}

void BattleIntroCinematicSequence::CreateIntroScreen() {
  const auto on_close = [this] { OnIntroScreenComplete(); };
  // Both branches are converted to `Ref<IScreen>`, because a conditional expression needs a common
  // type.
  intro_screen_ = options_.IsMultiplayer
                      ? Ref<IScreen>(CreateScreen<BattleCountdownIntroScreen>(on_close))
                      : Ref<IScreen>(CreateScreen<MissionIntroScreen>(on_close, mission_,
                                                                      /*is_multiplayer=*/false));
  Service::GetScreenManager().PreloadAndInstantiateScreen(intro_screen_);
}

void BattleIntroCinematicSequence::ShowIntroScreen(int32_t battle_time) {
  // Null if there is no screen or it is the mission briefing; the intro is then completed at once
  // instead of waiting for a countdown.
  const auto countdown = As<BattleCountdownIntroScreen>(Ref<IScreen>(intro_screen_));
  countdown ? countdown->QueueCountdown(battle_time) : OnIntroScreenComplete();
}

BattleIntroCinematicSequence::~BattleIntroCinematicSequence() {
  Service::GetView().GetViewTime().UnregisterFrameTimeObserver(this);
  SetCameraControl(false);
}

void BattleIntroCinematicSequence::Trigger() {
  Entity* hero = GameService::GetView().LocalPlayerCharacter.Get();
  // A missing local hero is treated like suppressed animations, since the camera poses are derived
  // from his position.
  const bool is_animated = hero && !options_.SuppressAnimations;
  // With animations, `TellPresentable` has to wait until the delay in `OnViewFrameTime` has
  // passed.
  is_animated ? BeginAnimations(*hero) : TellPresentable();
  // Also skips `OnAnimationsOver`; the end of the glide makes the same check, so both paths agree.
  if (options_.DelayIntroScreen) return;
  intro_screen_ ? Service::GetScreenManager().OpenScreen(intro_screen_) : OnIntroScreenComplete();
  if (!is_animated) OnAnimationsOver();
}

void BattleIntroCinematicSequence::BeginAnimations(Entity& hero) {
  delay_timeout_ = GameUtils::GetGameConstantAsFloat("INTRO_DELAY_TIMEOUT");
  move_time_total_ = GameUtils::GetGameConstantAsFloat("INTRO_MOVE_DURATION");
  SendClientEvent(EventId::HudShown, Boxed(false));

  MainCamera& camera = GetIntroCamera();
  SetCameraControl(true);
  // The camera is first put in its final place, so that its computed eye and point of interest can
  // be read as the goal of the glide. `PlaceCamera(0)` then moves it to the start. The hero is
  // moved last, because the vantage depends on his original position and `MoveHeroBack` reads
  // `to_`.
  camera.SetInitialVantage(hero.Get<LocationSimComponent>()->GetPosition());
  camera.UpdateVantage(/*is_immediate=*/true);
  to_ = {camera.GetCurrentCameraEyePosition(), camera.GetCurrentPointOfInterestPosition()};
  from_ = GetOffsetPose(to_);
  PlaceCamera(0);
  MoveHeroBack(hero);
  Service::GetView().GetViewTime().RegisterFrameTimeObserver(this);
}

BattleIntroCinematicSequence::CameraPose BattleIntroCinematicSequence::GetOffsetPose(
    const CameraPose& pose) {
  const auto read = GameUtils::GetGameConstantAsFloat;
  const Vector3 view = pose.PointOfInterest - pose.Eye;
  // The offsets are relative to the view: Z along it, Y straight up, and X sideways, at right
  // angles to both. A vertical view would leave no sideways direction.
  const Vector3 eye = pose.Eye + Normalized(view) * read("INTRO_CAM_RELATIVE_Z") +
                      Vector3::Up() * read("INTRO_CAM_RELATIVE_Y") +
                      Normalized(Cross(view, Vector3::Up())) * read("INTRO_CAM_RELATIVE_X");
  Vector3 pitched = Normalized(MathUtils::Flatten(view));
  // The flattened direction has length 1, and its height is replaced by the sine of the pitch: 30
  // degrees gives 0.5. Normalizing again and multiplying by the view's length keeps the original
  // distance between eye and point of interest. That distance is measured from the old eye, not
  // the offset one.
  pitched.Y = Sin(read("INTRO_CAMERA_PITCH") * RADIANS_PER_DEGREE);
  return {eye, pose.Eye + Normalized(pitched) * Length(view)};
}

void BattleIntroCinematicSequence::MoveHeroBack(Entity& hero) const {
  auto& location = *hero.Get<LocationSimComponent>();
  // Points from the point of interest to the hero along the ground. With the hero at Z 2, the
  // point at Z 5 and a distance of 4, the direction is -1 and he starts at Z -2.
  const Vector3 back = MathUtils::Flatten(location.GetGroundPosition() - to_.PointOfInterest);
  const Vector3 start = location.GetGroundPosition() +
                        Normalized(back) * GameUtils::GetGameConstantAsFloat("INTRO_CHAR_DISTANCE");

  // The hero's destination is the endpoint nearest to his present position, so it is chosen before
  // he is moved.
  auto& nodes = *hero.Get<NodeMovementComponent>();
  nodes.SetNodeNetwork();
  location.MoveTo(start);
  // The view's components are given the new position too; either may be absent.
  if (auto* model = hero.Get<LocationViewComponent>()) model->MoveTo(start);
  if (auto* walk = hero.Get<MovementViewComponent>()) walk->StopMoving(start);
  nodes.MoveToAssignedEndpoint(/*should_restore_rotation=*/false);
  if (!nodes.GetNodeDestinationSpot()) Debug::LogError("nodeComp.NodeDestinationSpot is null");
}

void BattleIntroCinematicSequence::OnViewFrameTime(float dt) {
  // The frame that uses up the delay counts in full for the glide: with 0.05 s left and a `dt` of
  // 0.1, `move_time_` becomes 0.1.
  delay_timeout_ -= dt;
  if (delay_timeout_ > 0) return;
  TellPresentable();

  move_time_ += dt;
  const bool is_over = move_time_ >= move_time_total_;
  // The end is set to exactly 1 instead of being computed, which also keeps a total time of 0 from
  // reaching the easing as a divisor. In between, the curve is quadratic: a quarter of the time
  // gives 0.125, half gives 0.5.
  PlaceCamera(is_over ? 1 : Easing::QuadEaseInOut(move_time_, 0, 1, move_time_total_));
  if (!is_over) return;
  Service::GetView().GetViewTime().UnregisterFrameTimeObserver(this);
  if (!options_.DelayIntroScreen) OnAnimationsOver();
}

void BattleIntroCinematicSequence::PlaceCamera(float blend) const {
  MainCamera& camera = GetIntroCamera();
  camera.SetPointOfInterest(Lerp(from_.PointOfInterest, to_.PointOfInterest, blend),
                            EasingMethod::Immediate);
  camera.SetCameraEye(Lerp(from_.Eye, to_.Eye, blend), EasingMethod::Immediate);
}

void BattleIntroCinematicSequence::TellPresentable() {
  // Called on each frame of the glide and again when the screen closes. The callback is emptied
  // before it runs, so it runs once, even if it leads back here.
  if (on_presentable_) std::exchange(on_presentable_, nullptr)();
}

void BattleIntroCinematicSequence::OnAnimationsOver() {
  // Scripts wait for the intro screen to close, even if there is none.
  if (options_.SuppressIntroScreen) SendClientEvent(EventId::UIScreenClosedTutorial);
}

void BattleIntroCinematicSequence::OnIntroScreenComplete() {
  // The screen closes last, since a script that waits for this may end the battle and the intro.
  const OwnedScreen<IScreen> screen = std::move(intro_screen_);
  if (screen) {
    // If the screen closes before the camera has arrived, the camera jumps to its final position.
    Service::GetView().GetViewTime().UnregisterFrameTimeObserver(this);
    // `has_camera_` also tells that `BeginAnimations` has filled `to_`; without animations there
    // is no pose to jump to.
    if (has_camera_) PlaceCamera(1);
    // The screen may close during the delay, and with the observer gone no later frame would make
    // this call.
    TellPresentable();
  }
  SetCameraControl(false);
  SendClientEvent(EventId::HudShown, Boxed(true));
}

void BattleIntroCinematicSequence::SetCameraControl(bool take_control) {
  // Acts on changes alone, so taking and giving control stay paired. The destructor of a finished
  // intro finds false and asks for false, and returns here.
  if (std::exchange(has_camera_, take_control) == take_control) return;
  take_control ? GetIntroCamera().TakeControl() : GetIntroCamera().GiveControl();
}

}  // namespace Vantor
