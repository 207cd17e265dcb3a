#pragma once

#include <functional>
#include <span>
#include <vector>

#include "entities/navigation/graph_search.h"
#include "entities/navigation/nav_region.h"

namespace Vantor {

struct NavQuery {
  NavTerrain Terrain;
  Vector3 Start;
  Vector3 End;
  const Triangle& StartPoly;
  const Triangle& EndPoly;
};

/// A vertex that a search along the mesh's edges has reached.
struct NavSearchState : PriorityState<NavSearchState> {
  /// `query` must outlive the search. The start has no previous state and no edge.
  void Set(const NavQuery& query, const NavSearchState* previous, const Edge* edge_taken,
           const Vertex& vertex);
  bool IsGoal() const { return Query->EndPoly.HasRef(*CurrentVertex); }
  void Expand(Pool<NavSearchState>& pool, std::vector<NavSearchState*>& result) const;

  const NavQuery* Query = nullptr;
  const Edge* EdgeTaken = nullptr;
  const Vertex* CurrentVertex = nullptr;
};

// These classes convert a search's result into waypoints. The end comes first and the next point
// last, as `MovementSimComponent` expects.

/// Makes a path that follows the mesh from vertex to vertex.
class NavPostProcess {
 public:
  static std::vector<Vector3> ExtractWaypoints(const NavQuery& query,
                                               std::span<const NavSearchState* const> states);
};

/// Makes a path with cut corners, which looks more natural.
class NavCornerCutProcess {
 public:
  /// How far a walker keeps from a corner.
  static constexpr float CORNER_CUT_OFFSET_MAGNITUDE = 0.25F;

  /// Whether there is floor all the way from one point to the other.
  using SeesFloor = std::function<bool(const Vector3& from, const Vector3& to)>;

  /// Keeps a distance from corners, and leaves out those that the walker can bypass.
  static std::vector<Vector3> ExtractWaypoints(const NavQuery& query,
                                               std::span<const NavSearchState* const> states,
                                               const SeesFloor& sees);
};

}  // namespace Vantor
