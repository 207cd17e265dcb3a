/*
 * The server stores and marks a transform once it has changed enough, and clients apply it when it
 * arrives.
 */
#include "network/behaviors/network_transform.h"

#include "entities/movement/location.h"

namespace Vantor {

void NetworkTransform::FixedUpdate(float) {
  auto* location = GetEntity().Get<LocationSimComponent>();
  if (!location) return;
  const Ref<SceneObject>& object = location->GetSimObject();
  if (IsServer()) {
    const Vector3& position = location->GetGroundPosition();
    const Vector3 angles = object->GetRotation().ToEuler();
    // Compared with the last stored values, so slow drift adds up: at 0.0004 per step, the third
    // step passes the threshold.
    if (Length(position - position_) < MOVEMENT_THRESHOLD &&
        Length(angles - angles_) < MOVEMENT_THRESHOLD) {
      return;
    }
    position_ = position, angles_ = angles;
    SetDirtyBit(TRANSFORM_DIRTY_BIT);
  } else if (TakeReceived(TRANSFORM_DIRTY_BIT)) {
    location->MoveTo(position_);
    object->SetEulerAngles(angles_);
  }
}

}  // namespace Vantor
