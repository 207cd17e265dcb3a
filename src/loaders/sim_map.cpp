#include "loaders/sim_map.h"

#include "entities/state_hash.h"

namespace Vantor {

void SimMap::AddState(StateHash& hash) const {
  MapPlace::AddState(hash);
  hash.Add(action_points_.GetAll(), dynamic_objects_.GetEntities(), node_network_manager_,
           trigger_zones_.GetAll(), waypoint_sets_.GetAll());
}

}  // namespace Vantor
