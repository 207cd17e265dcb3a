/*
 * Builds a simulation's map with its navigation manager, and feeds the map's state to a hash,
 * beginning with the base class's part.
 */
#include "entities/map/sim_map.h"

#include "entities/navigation/navigation_manager.h"
#include "entities/state_hash.h"

namespace Vantor {

SimMap::SimMap() : MapPlace(""), navigation_(std::make_unique<NavigationManager>()) {}

// Defined here because `unique_ptr` needs the complete `NavigationManager` to delete it, and the
// header only declares that class.
SimMap::~SimMap() = default;

void SimMap::AddState(StateHash& hash) const {
  MapPlace::AddState(hash);
  hash.Add(action_points_.GetAll(), dynamic_objects_.GetEntities(), node_network_manager_,
           trigger_zones_.GetAll(), waypoint_sets_.GetAll());
}

}  // namespace Vantor
