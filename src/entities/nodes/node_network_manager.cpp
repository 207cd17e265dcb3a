/*
 * Numbers the points and links of all networks of a map, and ties points to their entities.
 * `SetNetworks` has to run first, since `SetNodeEntity` finds a point's place by the index given
 * there. Once every place is filled, `IsNodeNetworkAvailable` turns true.
 */
#include "entities/nodes/node_network_manager.h"

#include <algorithm>
#include <cassert>

#include "entities/map/sim_map.h"
#include "entities/nodes/node_point_component.h"
#include "entities/state_hash.h"
#include "game/game_service.h"

namespace Vantor {

NodeNetworkManager* NodeNetworkManager::GetCurrent() {
  SimMap* map = GameService::GetSim().Map.Get();
  return map ? &map->GetNodeNetworkManager() : nullptr;
}

void NodeNetworkManager::SetNetworks(std::vector<std::unique_ptr<NodeNetwork>> networks) {
  assert(networks_.empty());
  networks_ = std::move(networks);
  for (const auto& network : networks_) {
    for (NodePoint& point : network->GetNodes()) {
      // The numbers run on across networks: with 3 and 2 points, the second network gets 3 and 4.
      // Taking the size before the insertion keeps `points_[point.Index]` equal to the point.
      point.Index = static_cast<uint32_t>(points_.size());
      points_.push_back(&point);
    }
    for (NodeLink& link : network->GetLinks()) {
      link.Index = static_cast<uint32_t>(links_.size());
      links_.push_back(&link);
    }
  }
  entities_.resize(points_.size());
  search_ = NodeSearch(points_.size());
}

void NodeNetworkManager::SetNodeEntity(NodePoint& point, Entity& entity) {
  entity.Attach<NodePointComponent>().Initialize(point);
  EntityHandle& place = entities_.at(point.Index);
  // Counts a place only when it is first filled. If a replaced entity counted again, the total
  // would exceed the number of points and the equality in `IsNodeNetworkAvailable` would fail.
  if (place.GetInstanceId().IsEmpty()) completed_count_++;
  place = &entity;
}

NodePoint* NodeNetworkManager::GetPoint(std::string_view id) const {
  const auto point = std::find_if(points_.begin(), points_.end(),
                                  [id](const NodePoint* other) { return other->Id == id; });
  return point == points_.end() ? nullptr : *point;
}

NodePoint* NodeNetworkManager::GetNearestEndpoint(const Vector3& position) const {
  NodePoint* nearest = nullptr;
  float distance = 0;
  for (NodePoint* point : points_) {
    if (point->Type != NodePointType::Endpoint) continue;
    const Vector3 way = point->Position - position;
    // Squared distances suffice for comparing. On a tie the point with the lower index stays.
    if (nearest && Dot(way, way) >= distance) continue;
    nearest = point;
    distance = Dot(way, way);
  }
  return nearest;
}

void NodeNetworkManager::AddState(StateHash& hash) const { hash.Add(points_, links_, entities_); }

}  // namespace Vantor
