#pragma once

#include "entities/nodes/node_network_manager.h"
#include "entities/zones/action_points.h"
#include "entities/zones/trigger_zones.h"
#include "entities/zones/waypoints.h"

namespace Vantor {

/// What a simulation has of the map on which it plays.
class SimMap {
 public:
  NodeNetworkManager& GetNodeNetworkManager() { return node_network_manager_; }
  ActionPointManager& GetActionPointManager() { return action_points_; }
  TriggerZoneManager& GetTriggerZoneManager() { return trigger_zones_; }
  WaypointSetManager& GetWaypointSetManager() { return waypoint_sets_; }

 private:
  NodeNetworkManager node_network_manager_;
  ActionPointManager action_points_;
  TriggerZoneManager trigger_zones_;
  WaypointSetManager waypoint_sets_;
};

}  // namespace Vantor
