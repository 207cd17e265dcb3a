#pragma once

#include <span>
#include <vector>

#include "core/collections/priority_queue.h"
#include "core/vantor.h"
#include "platform/text/enum_table.h"

namespace Pellix {
class Entity;
}

namespace Vantor {

class NodeLink;
class NodePoint;

/// Where an entity prefers to go, relative to a target.
PELLIX_ENUM(NodeOption, Any, NodeCloserToTarget, NodeFurtherFromTarget);

/// Which of the neighbouring endpoints an entity prefers.
struct EndpointWish {
  NodeOption Option = NodeOption::Any;
  /// Without a target, only `Any` can be satisfied.
  const Entity* Target = nullptr;
  /// Whether endpoints that don't satisfy the option are ignored.
  bool IsStrict = false;
  /// Whether to pick one of the allowed endpoints at random, not the nearest.
  bool IsRandom = false;
};

/// A point that a search has reached, and the cheapest way there.
struct NodeSearchState : PriorityElement {
  NodePoint* CurrentNode = nullptr;
  /// Null at the start.
  NodeLink* LinkTaken = nullptr;
  const NodeSearchState* Previous = nullptr;
  float Cost = 0;

  bool IsHigherPriority(const NodeSearchState& other) const { return Cost < other.Cost; }

 private:
  friend class NodeSearch;
  uint32_t search_ = 0;
};

/// Finds the endpoints around a point: those that an entity reaches without passing another
/// endpoint. Results are valid until the next search.
class NodeSearch {
 public:
  explicit NodeSearch(size_t point_count = 0) : states_(point_count) {}

  /// Sorted by increasing cost. With `needs_spot`, only endpoints with cover that is free or that
  /// the entity has claimed itself; the entity then needs a `NodeMovementComponent`.
  std::span<const NodeSearchState* const> FindNeighboringEndpoints(const Entity& entity,
                                                                   NodePoint& start,
                                                                   bool needs_spot);
  /// Null if `target` is not a neighbouring endpoint.
  const NodeSearchState* SelectMatchingEndpoint(const Entity& entity, NodePoint& start,
                                                const NodePoint& target);
  /// Only considers endpoints with cover that is free or that the entity has claimed itself. Null
  /// if none of them is suitable.
  const NodeSearchState* SelectBestNeighboringEndpoint(const Entity& entity, NodePoint& start,
                                                       const EndpointWish& wish);

 private:
  void Expand(const NodeSearchState& state, const Entity& entity, bool needs_spot);
  /// Records a path to a point, unless the known path costs no more.
  void Reach(NodePoint& point, NodeLink* link, const NodeSearchState* previous, float cost);

  std::vector<NodeSearchState> states_;  // By the index of their points.
  uint32_t search_ = 0;
  PriorityQueue<NodeSearchState> frontier_;
  std::vector<const NodeSearchState*> endpoints_;
};

}  // namespace Vantor
