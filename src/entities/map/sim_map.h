#pragma once

#include <memory>

#include "entities/map/dynamic_object_manager.h"
#include "entities/nodes/node_network_manager.h"
#include "entities/zones/action_points.h"
#include "entities/zones/trigger_zones.h"
#include "entities/zones/waypoints.h"

namespace Vantor {

class NavigationManager;

/// A simulation's part of the map. Its own entity runs the level's script.
class SimMap final : public MapPlace {
 public:
  SimMap();
  ~SimMap();

  /// To be called once. Does nothing if `script_id` is empty.
  void RunLevelScript(std::string_view script_id) { RunScript(script_id); }

  DynamicObjectManager& GetDynamicObjectManager() { return dynamic_objects_; }
  NavigationManager& GetNavigationManager() { return *navigation_; }
  NodeNetworkManager& GetNodeNetworkManager() { return node_network_manager_; }
  ActionPointManager& GetActionPointManager() { return action_points_; }
  TriggerZoneManager& GetTriggerZoneManager() { return trigger_zones_; }
  WaypointSetManager& GetWaypointSetManager() { return waypoint_sets_; }

  void AddState(StateHash& hash) const;

 private:
  ActionPointManager action_points_;
  DynamicObjectManager dynamic_objects_;
  std::unique_ptr<NavigationManager> navigation_;
  NodeNetworkManager node_network_manager_;
  TriggerZoneManager trigger_zones_;
  WaypointSetManager waypoint_sets_;
};

}  // namespace Vantor
