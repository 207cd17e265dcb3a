#pragma once

#include <memory>
#include <span>
#include <string_view>
#include <vector>

#include "entities/entity.h"
#include "entities/nodes/node_network.h"
#include "entities/nodes/node_search.h"

namespace Vantor {

/// The networks of a map. Points and links live as long as the manager.
class NodeNetworkManager {
 public:
  /// The manager of the current simulation's map, or null.
  static NodeNetworkManager* GetCurrent();

  /// To be called once. Characters can only walk after `SetNodeEntity` was called for every point.
  void SetNetworks(std::vector<std::unique_ptr<NodeNetwork>> networks);
  /// Gives the entity a `NodePointComponent`.
  void SetNodeEntity(NodePoint& point, Entity& entity);
  bool IsNodeNetworkAvailable() const {
    return !networks_.empty() && completed_count_ == points_.size();
  }

  // In the order of their `Index`.
  std::span<NodePoint* const> GetNodePoints() const { return points_; }
  std::span<NodeLink* const> GetNodeLinks() const { return links_; }
  /// Null if the map has no such point.
  NodePoint* GetPoint(std::string_view id) const;
  /// Null if the map has no endpoints.
  NodePoint* GetNearestEndpoint(const Vector3& position) const;
  /// Null before the entity is set, and after its destruction.
  Entity* GetNodeEntity(const NodePoint& point) const { return entities_[point.Index].Get(); }

  NodeSearch& GetSearch() { return search_; }

  void AddState(StateHash& hash) const;

 private:
  std::vector<std::unique_ptr<NodeNetwork>> networks_;
  std::vector<NodePoint*> points_;
  std::vector<NodeLink*> links_;
  std::vector<EntityHandle> entities_;  // By the index of their points.
  size_t completed_count_ = 0;
  NodeSearch search_;
};

}  // namespace Vantor
