#include "presentation/bodies/melee_camera_controller.h"

#include "camera_input/camera_manager.h"
#include "core/host/view.h"
#include "core/time/view_time_engine.h"
#include "core/utils/easing.h"
#include "entities/movement/location.h"
#include "game/game_service.h"
#include "game/game_utils.h"
#include "match/running_battle.h"
#include "presentation/bodies/melee_views.h"
#include "teams/character_utils.h"

namespace Vantor {

static MainCamera& GetLeapCamera() { return GameService::Get().CameraManager->MainWorldCamera; }

MeleeCameraController::MeleeCameraController()
    : destination_part_(GameUtils::GetGameConstantAsFloat("MELEE_CAMERA_PCT_DESTINATION")),
      look_at_up_offset_(GameUtils::GetGameConstantAsFloat("MELEE_LOOK_AT_UP_OFFSET")),
      poi_ease_time_(GameUtils::GetGameConstantAsFloat("MELEE_POI_EASE_TIME")) {
  events_.OnClient(EventId::MeleeAttackStarted,
                   [this](Entity& attacker) { OnMeleeStarted(attacker); });
  events_.OnClient(EventId::MeleeAttackEnded, [this](const Entity& attacker) {
    if (leap_ && leap_->Attacker.Get() == &attacker) End();
  });
  // Gives the camera back before a script or the battle's end sequence takes it.
  events_.OnClient(
      EventId::MissionCompleted, [this] { End(); }, EventPriority::BeforeDefault);
  Service::GetView().GetViewTime().RegisterFrameTimeObserver(this);
}

MeleeCameraController::~MeleeCameraController() {
  Service::GetView().GetViewTime().UnregisterFrameTimeObserver(this);
  End();
}

void MeleeCameraController::OnMeleeStarted(Entity& attacker) {
  MainCamera& camera = GetLeapCamera();
  if (GameService::GetView().LocalPlayerCharacter.Get() != &attacker ||
      !attacker.Has<MeleeAttackViewComponent>() || !camera.HasControl() ||
      RunningBattle::HasMissionEnded()) {
    return;
  }
  leap_ = {&attacker, camera.GetPosition(), camera.GetCurrentPointOfInterestPosition(),
           camera.GetPosition() - attacker.Get<LocationViewComponent>()->GetPosition()};
  camera.TakeControl();
  leap_->CameraTake = camera.GetTakeCount();
}

void MeleeCameraController::OnViewFrameTime(float dt) {
  if (!leap_) return;
  MainCamera& camera = GetLeapCamera();
  const auto* attack = leap_->Attacker.Find<MeleeAttackViewComponent>();
  if (!attack || leap_->CameraTake != camera.GetTakeCount()) return End();

  const Vector3 look_point = leap_->Attacker.Find<LocationViewComponent>()->GetPosition() +
                             Vector3::Up() * look_at_up_offset_;
  const Vector3 far_eye =
      Lerp(attack->GetOriginPos(), attack->GetDestinationPos(), destination_part_) + leap_->Offset;
  const float time = leap_->MoveTimer += dt;
  const float part =
      time / leap_->Attacker.Find<MeleeAttackSimComponent>()->GetConstants().JumpTime;

  switch (attack->GetCurrentState()) {
    case MeleeState::LeapToAttack:
      camera.PositionCameraEye(
          VectorEasing::Ease(EaseType::QuadIn, leap_->InitialEye, far_eye, part));
      camera.PositionPointOfInterest(
          time < poi_ease_time_ ? Lerp(leap_->InitialPoi, look_point, time / poi_ease_time_)
                                : look_point);
      break;
    case MeleeState::Attacking:
      leap_->MoveTimer = 0;
      camera.PositionCameraEye(far_eye);
      camera.PositionPointOfInterest(look_point);
      break;
    case MeleeState::PrepReturn:
    case MeleeState::Returning:
      camera.PositionCameraEye(
          VectorEasing::Ease(EaseType::QuadInOut, far_eye, leap_->InitialEye, part));
      camera.SetPointOfInterest(part < 1 ? look_point : leap_->InitialPoi,
                                part < 1 ? EasingMethod::Immediate : EasingMethod::Slow);
      break;
    case MeleeState::LandedBack:
      camera.PositionCameraEye(leap_->InitialEye);
      camera.SetPointOfInterest(leap_->InitialPoi, EasingMethod::Fast);
      break;
    case MeleeState::Ready:
    case MeleeState::PrepJump:
      leap_->MoveTimer = 0;
      break;
  }
}

void MeleeCameraController::End() {
  if (!leap_) return;
  const Leap leap = *std::exchange(leap_, std::nullopt);
  // A script may have taken the camera meanwhile.
  if (leap.CameraTake != GetLeapCamera().GetTakeCount()) return;
  const EntityHandle& attacker = leap.Attacker;
  GetLeapCamera().GiveControl();
  const auto* location = attacker.Find<LocationViewComponent>();
  if (location && CharacterUtils::IsCharacterDead(*attacker.Get())) {
    GetLeapCamera().SetFollowPosition(location->GetPosition());
  }
}

}  // namespace Vantor
