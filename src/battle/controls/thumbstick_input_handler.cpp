#include "battle/controls/thumbstick_input_handler.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "camera_input/camera_layer.h"
#include "camera_input/camera_manager.h"
#include "camera_input/input_manager.h"
#include "combat/entity_utils.h"
#include "combat/perception/targeting_utils.h"
#include "core/collections/tuples.h"
#include "entities/movement/location.h"
#include "entities/movement/look_sim_component.h"
#include "entities/zones/world_queries.h"
#include "game/game_service.h"
#include "platform/rendering/screen.h"

namespace Vantor {

static constexpr float kNoTargetLookDistance = 25;

ThumbstickInputHandler::ThumbstickInputHandler()
    : camera_(GameService::Get().CameraManager->MainWorldCamera),
      touches_(Service::GetUserInput().RegisterObserver(this, InputLayer::WorldObjects)) {
  events_.OnClient(EventId::CharacterMoved, [this](const Entity& character) {
    if (GameService::GetView().LocalPlayerCharacter.Get() == &character) UpdateLookTarget();
  });
  events_.OnClient(EventId::LookTouchDisabled,
                   [this](const Boxed<bool>& is_disabled) { is_enabled_ = !is_disabled.Value; });
  events_.OnClient(EventId::CameraForcedPoiStopped, [this] {
    if (press_) press_->Anchor.reset();
  });
  // The reticle has moved with the camera, and the aim must follow it.
  events_.OnClient(EventId::CameraStoppedMoving, [this] {
    if (camera_.HasControl()) UpdateLookTarget();
  });
}

bool ThumbstickInputHandler::CanAct() const { return is_enabled_ && camera_.HasControl(); }

EatResponse ThumbstickInputHandler::OnPress(const TouchInfo& touch) {
  // While input was disabled, the last release may have been missed.
  if (press_ && press_->Id == touch.Id) Release();
  if (!press_ && touch.Position.X <= static_cast<float>(Screen::GetWidth()) / 2) {
    press_ = Press{touch.Id};
    if (CanAct()) Anchor(touch.Position);
  }
  return EatResponse::NotEaten;
}

EatResponse ThumbstickInputHandler::OnDrag(const TouchInfo& touch) {
  if (!press_ || press_->Id != touch.Id) return EatResponse::NotEaten;
  if (!CanAct()) {
    press_->Anchor.reset();
  } else if (!press_->Anchor) {
    Anchor(touch.Position);
  } else {
    // The camera must not jump by the distance after which a touch becomes a drag. Only the part of
    // a quick movement beyond this distance counts.
    const Vector2 moved = touch.Position - touch.LastPosition;
    if (!(moved == Vector2()) && std::exchange(press_->IsFirstDrag, false)) {
      const float distance = Length(moved);
      const float unseen = std::min(distance, Service::GetUserInput().GetTapRadius()) - 1;
      press_->Anchor = touch.LastPosition + moved * (unseen / distance);
    }
    Look(touch.Position - *press_->Anchor);
  }
  return EatResponse::NotEaten;
}

EatResponse ThumbstickInputHandler::OnRelease(const TouchInfo& touch) {
  if (press_ && press_->Id == touch.Id) Release();
  return EatResponse::NotEaten;
}

EatResponse ThumbstickInputHandler::OnIdle(float) {
  // An alert or a cinematic ends all touches without calling `OnRelease`.
  if (press_ && !Service::GetUserInput().IsPressed(press_->Id)) Release();
  const bool is_zooming = camera_.IsZooming();
  const Entity* hero = GameService::GetView().LocalPlayerCharacter.Get();
  // While the hero is ready to fire, other characters may walk under the reticle, and a server
  // finds the target by the point at which he looks.
  const bool is_ready = hero && EntityUtils::IsInReadyMode(*hero) && camera_.HasControl();
  if (std::exchange(was_zooming_, is_zooming) || is_zooming || is_ready) UpdateLookTarget();
  return EatResponse::NotEaten;
}

void ThumbstickInputHandler::Anchor(Vector2 position) {
  press_ = Press{press_->Id, position};
  camera_.SetArenaLookCenter();
  Look({});
  SendClientEvent(EventId::ThumbStickInUse);
}

void ThumbstickInputHandler::Release() {
  press_.reset();
  SendClientEvent(EventId::ThumbStickReleased);
}

void ThumbstickInputHandler::Look(Vector2 offset) {
  if (!GameService::GetView().LocalPlayerCharacter) return;
  camera_.SetArenaLookOffset(offset);
  UpdateLookTarget();
}

void ThumbstickInputHandler::UpdateLookTarget() const {
  const EntityHandle& character = GameService::GetView().LocalPlayerCharacter;
  auto* look = character.Find<LookSimComponent>();
  const auto* location = character.Find<LocationSimComponent>();
  if (!look || !location) return;
  const Vector3 eye = camera_.GetCurrentCameraEyePosition();
  look->CommandLookUpdate(eye - location->GetPosition(),
                          FindBetterPointOfInterest(
                              eye, camera_.GetCurrentPointOfInterestPosition(), *character.Get()));
}

Vector3 ThumbstickInputHandler::FindBetterPointOfInterest(const Vector3& origin, const Vector3& poi,
                                                          const Entity& character) {
  const Vector3 direction = Normalized(poi - origin);
  // The ray begins near the character, or it would hit what stands between him and the camera.
  const float distance =
      Length(character.Get<LocationSimComponent>()->GetGroundPosition() - origin);
  const std::optional<RayHit> hit = GameService::Get().IntersectionManager->Raycast(
      origin + direction * (distance - 1), direction, std::numeric_limits<float>::infinity(),
      CameraLayer::ToMask(CameraLayer::CLIENTSIM, CameraLayer::STATICENVIRONMENT),
      [&](const Entity& other) { return TargetingUtils::IsRaycastTarget(character, other); });
  return hit ? hit->Point : origin + direction * kNoTargetLookDistance;
}

}  // namespace Vantor
