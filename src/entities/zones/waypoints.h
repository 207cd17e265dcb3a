#pragma once

#include <vector>

#include "entities/zones/collision_volumes.h"
#include "entities/zones/map_places.h"
#include "platform/math/vector.h"

namespace Vantor {

/// A series of points: a path for cameras, or the outline of an area.
class WaypointSet final : public MapPlace {
 public:
  WaypointSet(std::string_view uid, std::vector<Vector3> points, std::string_view script_id = "")
      : MapPlace(uid), points_(std::move(points)) {
    RunScript(script_id);
  }

  const std::vector<Vector3>& GetPoints() const { return points_; }
  /// Creates a prism with the points as its outline. Throws when there are none.
  CollisionPrism CreatePrism(const Vector3& origin, float height) const {
    return {origin, height, points_};
  }

 private:
  std::vector<Vector3> points_;
};

using WaypointSetManager = MapPlaces<WaypointSet>;

}  // namespace Vantor
