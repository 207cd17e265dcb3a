#pragma once

#include "entities/zones/action_points.h"
#include "entities/zones/trigger_zones.h"
#include "entities/zones/waypoints.h"

namespace Vantor {

/// What a simulation has of the map on which it plays.
class SimMap {
 public:
  ActionPointManager& GetActionPointManager() { return action_points_; }
  TriggerZoneManager& GetTriggerZoneManager() { return trigger_zones_; }
  WaypointSetManager& GetWaypointSetManager() { return waypoint_sets_; }

 private:
  ActionPointManager action_points_;
  TriggerZoneManager trigger_zones_;
  WaypointSetManager waypoint_sets_;
};

}  // namespace Vantor
