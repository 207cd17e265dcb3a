/*
 * Supplies the states of a path search along the edges of a triangle mesh and turns the finished
 * chain of states into waypoints. `Expand` makes a state for each neighbouring vertex, which
 * remembers the edge that led to it. `ExtractWaypoints` uses these edges to see which vertices a
 * straight walk can skip, and moves the others away from their corner.
 */
#include "ai/navigation/nav_path.h"

#include <algorithm>

namespace Vantor {
namespace {

/// The one that leaves `pivot` counter-clockwise.
const Edge& GetEdgeWithPivot(const Triangle& triangle, const Vertex& pivot) {
  if (!triangle.HasRef(pivot)) throw Exception("Unable to find any pivoted edge from triangle");
  if (&pivot == triangle.A) return *triangle.AB;
  return &pivot == triangle.B ? *triangle.BC : *triangle.CA;
}

const Edge& GetNextPivotedEdge(const Edge& edge, const Triangle& triangle, const Vertex& pivot) {
  for (const Edge* other : {triangle.AB, triangle.BC, triangle.CA}) {
    if (other != &edge && other->HasRef(pivot)) return *other;
  }
  throw Exception("Unable to find other pivoted edge from triangle");
}

/// Whether one can walk on all triangles around `pivot` between two of its edges, beginning on one
/// side of the first.
bool CheckPolyPath(const NavTerrain& terrain, const Edge& start, const Vertex& pivot,
                   const Edge& end, bool is_to_the_right) {
  const Edge* edge = &start;
  const Triangle* triangle = is_to_the_right ? start.Right : start.Left;
  // Turns round the pivot one triangle at a time and stops at `end` or at the first triangle that
  // can't be walked on. If both edges are the same, the way is free at once. `end` must touch the
  // pivot, or a full ring of walkable triangles would never end the loop.
  while (edge != &end && terrain.IsTraversable(triangle)) {
    edge = &GetNextPivotedEdge(*edge, *triangle, pivot);
    triangle = edge->Left == triangle ? edge->Right : edge->Left;
  }
  return edge == &end;
}

/// Whether the line passes through a wall that ends at the vertex.
bool CrossesWallAt(const NavTerrain& terrain, const Vertex& vertex, const Vector3& start,
                   const Vector3& end) {
  return std::ranges::any_of(vertex.Edges, [&](const Edge* edge) {
    // A wall is an edge with exactly one walkable side.
    return terrain.IsTraversable(edge->Left) != terrain.IsTraversable(edge->Right) &&
           edge->Intersects(start, end);
  });
}

}  // namespace

void NavSearchState::Set(const NavQuery& query, const NavSearchState* previous,
                         const Edge* edge_taken, const Vertex& vertex) {
  Query = &query;
  EdgeTaken = edge_taken;
  CurrentVertex = &vertex;
  // The cost is the length walked so far, and the last argument the straight distance that
  // remains. Only the first state has no previous one, and its `edge_taken` isn't read.
  PriorityState::Set(previous, vertex.Index, previous ? previous->Cost + edge_taken->Distance : 0,
                     Pellix::Length(query.End - vertex.Position));
}

void NavSearchState::Expand(Pool<NavSearchState>& pool,
                            std::vector<NavSearchState*>& result) const {
  for (const Edge* edge : CurrentVertex->Edges) {
    // One walkable side is enough, so a path may run along a wall.
    if (Query->Terrain.IsTraversable(edge->Left) || Query->Terrain.IsTraversable(edge->Right)) {
      result.emplace_back(pool.GetFromPool())
          ->Set(*Query, this, edge, edge->GetOther(*CurrentVertex));
    }
  }
}

std::vector<Vector3> NavCornerCutProcess::ExtractWaypoints(
    const NavQuery& query, std::span<const NavSearchState* const> states) {
  std::vector<Vector3> waypoints;
  size_t first_dropped = 0;
  for (size_t i = 0; i < states.size(); i++) {
    const NavSearchState* after = i + 1 < states.size() ? states[i + 1] : nullptr;
    const Vector3 last = waypoints.empty() ? query.Start : waypoints.back();
    const Vector3 next = after ? after->CurrentVertex->Position : query.End;
    // Perpendicular to the line in the ground plane: from (0, 0, 0) to (0, 0, 4) it is (-4, 0, 0).
    // `side` is therefore positive for a pivot on this side of the line.
    const Vector3 left = {last.Z - next.Z, 0, next.X - last.X};

    // The line swings round with each vertex that goes, and may cut a corner that it had cleared.
    size_t kept = first_dropped;
    while (kept < i && !CrossesWallAt(query.Terrain, *states[kept]->CurrentVertex, last, next)) {
      kept++;
    }
    const Vertex& pivot = *states[kept]->CurrentVertex;
    const float side = Dot(left, pivot.Position - next);
    if (kept == i) {
      const Edge& in = i > 0 ? *states[i]->EdgeTaken : GetEdgeWithPivot(query.StartPoly, pivot);
      const Edge& out = after ? *after->EdgeTaken : GetEdgeWithPivot(query.EndPoly, pivot);
      // A pivot on the left is passed on its right. `Left` and `Right` follow the edge's own
      // direction, so they swap if the edge leads away from the pivot.
      const bool is_forward = &pivot == &in.Second;
      if (side >= 0 && CheckPolyPath(query.Terrain, in, pivot, out, is_forward)) continue;
      if (side <= 0 && CheckPolyPath(query.Terrain, in, pivot, out, !is_forward)) continue;
    }
    const Vector3 away = Normalized(left * side);
    waypoints.push_back(pivot.Position + away * CORNER_CUT_OFFSET_MAGNITUDE);
    // Goes back to the vertex that became a waypoint. If `i` was 5 and `kept` is 3, the loop goes
    // on with 4, now seen from the new waypoint.
    i = kept;
    first_dropped = kept + 1;
  }
  waypoints.push_back(query.End);
  // The waypoint to walk to first is now the last element.
  std::ranges::reverse(waypoints);
  return waypoints;
}

}  // namespace Vantor
