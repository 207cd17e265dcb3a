#include "combat/projectiles/reusable_volume.h"

#include "core/logging/debug.h"
#include "entities/movement/rotation_components.h"

namespace Vantor {

ICollisionVolume* ReusableVolume::Place(std::string_view volume_id, const Vector3& origin,
                                        float angle) {
  if (!volume_ || volume_id != volume_id_) {
    volume_id_ = volume_id;
    volume_.reset();
    try {
      volume_ = CollisionVolumeFactory::CreateCollisionVolume(volume_id, {}, 0);
    } catch (const Exception& error) {
      // The volume's row in the content is invalid. This is only logged, because it must not abort
      // the whole simulation step.
      Debug::LogError(error.what());
    }
  }
  if (volume_) volume_->Place(origin, angle);
  return Get();
}

float ReusableVolume::GetFacingAngle(const Entity* entity) {
  const auto* rotation = entity ? entity->Get<RotationSimComponent>() : nullptr;
  return rotation ? rotation->GetCurrentFacingRot().ToEuler().Y : 0;
}

}  // namespace Vantor
