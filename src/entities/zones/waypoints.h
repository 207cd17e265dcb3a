#pragma once

#include <vector>

#include "entities/zones/map_places.h"
#include "platform/vector.h"

namespace Vantor {

/// Points one after the other: a way for cameras, or the outline of an area.
class WaypointSet final : public MapPlace {
 public:
  WaypointSet(std::string_view uid, std::vector<Vector3> points, std::string_view script_id = "")
      : MapPlace(uid), Points(std::move(points)) {
    RunScript(script_id);
  }

  const std::vector<Vector3> Points;
};

using WaypointSetManager = MapPlaces<WaypointSet>;

}  // namespace Vantor
