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

/// Where somebody wants to go, seen from the target of their attention.
PELLIX_ENUM(NodeOption, Any, NodeCloserToTarget, NodeFurtherFromTarget);

/// Which of the endpoints around somebody would like to go to.
struct EndpointWish {
  NodeOption Option = NodeOption::Any;
  /// Without one only `Any` can be satisfied.
  const Entity* Target = nullptr;
  /// Otherwise those that do not satisfy the option come after the others.
  bool IsStrict = false;
  /// Any such endpoint, in place of the nearest.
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

/// Finds the endpoints around a point: those that an entity reaches without passing another one.
/// Results are valid until the next search.
class NodeSearch {
 public:
  explicit NodeSearch(size_t point_count = 0) : states_(point_count) {}

  /// By increasing cost. With `needs_spot` only those with free cover.
  std::span<const NodeSearchState* const> FindNeighboringEndpoints(const Entity& entity,
                                                                   NodePoint& start,
                                                                   bool needs_spot);
  /// Null if `target` is not among them.
  const NodeSearchState* SelectMatchingEndpoint(const Entity& entity, NodePoint& start,
                                                const NodePoint& target);
  /// Among those with free cover. Null if there is none.
  const NodeSearchState* SelectBestNeighboringEndpoint(const Entity& entity, NodePoint& start,
                                                       const EndpointWish& wish);

 private:
  void Expand(const NodeSearchState& state, const Entity& entity, bool needs_spot);
  /// Notes a way to a point, unless one as cheap is known.
  void Reach(NodePoint& point, NodeLink* link, const NodeSearchState* previous, float cost);

  std::vector<NodeSearchState> states_;  // By the index of their points.
  uint32_t search_ = 0;
  PriorityQueue<NodeSearchState> frontier_;
  std::vector<const NodeSearchState*> endpoints_;
};

}  // namespace Vantor
