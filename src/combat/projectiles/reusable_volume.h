#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "entities/entity.h"
#include "entities/zones/collision_volumes.h"

namespace Vantor {

/// A row of the sheet `Volumes` that is put up again and again, and made only once.
class ReusableVolume {
 public:
  /// Turned by `angle` degrees about the vertical. Null, with the reason in the log, if the row
  /// makes no volume.
  ICollisionVolume* Place(std::string_view volume_id, const Vector3& origin, float angle);
  /// The angle for a volume that faces as the entity does; 0 for one that does not turn.
  static float GetFacingAngle(const Entity* entity);

  /// As it was placed last.
  ICollisionVolume* Get() const { return volume_.get(); }
  const std::string& GetVolumeId() const { return volume_id_; }

 private:
  std::string volume_id_;
  std::unique_ptr<ICollisionVolume> volume_;
};

}  // namespace Vantor
