#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "entities/entity.h"
#include "entities/zones/collision_volumes.h"

namespace Vantor {

/// A collision shape that is defined by a row of the sheet `Volumes`. It can be placed repeatedly
/// without being created again.
class ReusableVolume {
 public:
  /// Places the volume at `origin`. `angle`: the rotation around the vertical axis, in degrees. If
  /// the volume's row in the content is invalid, logs the reason and returns null.
  ICollisionVolume* Place(std::string_view volume_id, const Vector3& origin, float angle);
  /// The angle at which a volume faces in the same direction as the entity; 0 if the entity has no
  /// rotation.
  static float GetFacingAngle(const Entity* entity);

  /// The volume at its last position; null if `Place` has failed or wasn't called yet.
  ICollisionVolume* Get() const { return volume_.get(); }
  const std::string& GetVolumeId() const { return volume_id_; }

 private:
  std::string volume_id_;
  std::unique_ptr<ICollisionVolume> volume_;
};

}  // namespace Vantor
