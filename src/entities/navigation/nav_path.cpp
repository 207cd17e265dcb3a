/*
 * Searches a route along the edges of the mesh and turns it into waypoints. A `NavSearchState`
 * stands at one vertex and expands over walkable edges until a vertex of the end's triangle is
 * reached. The resulting states, start first, go through one of two processes: one returns the
 * bare vertices, the other moves them off the walls and drops those that a straight walk can skip.
 * Both return the points in reverse.
 */
#include "entities/navigation/nav_path.h"

#include <algorithm>
#include <limits>

namespace Vantor {
namespace {

/// The direction to the middle of the floor around the vertex; zero with floor on all sides.
Vector3 FindOpenSide(const NavTerrain& terrain, const Vertex& vertex) {
  const auto look_along = [&](const Edge& edge) {
    const Vector3 way = edge.GetOther(vertex).Position - vertex.Position;
    return Normalized({way.X, 0, way.Z});
  };
  Vector3 sum;
  for (const Edge* edge : vertex.Edges) {
    // Seen outward from the vertex, a triangle lies left of just one of its two edges there, so
    // this choice counts it once.
    const Triangle* triangle = &edge->First == &vertex ? edge->Left : edge->Right;
    if (!terrain.IsTraversable(triangle)) continue;
    for (const Edge* other : {triangle->AB, triangle->BC, triangle->CA}) {
      if (other == edge || !other->HasRef(vertex)) continue;
      // The added term is `a - b` turned by a quarter, so the terms of a full circle of floor
      // cancel out. A right angle weighs 1.41, one of 45 degrees 0.77.
      const Vector3 a = look_along(*edge);
      const Vector3 b = look_along(*other);
      // Wide corners count more.
      sum = sum + Normalized(a + b) * Length(a - b);
    }
  }
  constexpr float kRoundingError = 0.001F;
  return Length(sum) > kRoundingError ? Normalized(sum) : Vector3();
}

}  // namespace

void NavSearchState::Set(const NavQuery& query, const NavSearchState* previous,
                         const Edge* edge_taken, const Vertex& vertex) {
  Query = &query;
  EdgeTaken = edge_taken;
  CurrentVertex = &vertex;
  PriorityState::Set(previous, vertex.Index, previous ? previous->Cost + edge_taken->Distance : 0,
                     Pellix::Length(query.End - vertex.Position));
}

void NavSearchState::Expand(Pool<NavSearchState>& pool,
                            std::vector<NavSearchState*>& result) const {
  for (const Edge* edge : CurrentVertex->Edges) {
    // Floor on one side is enough, so a route may run along a wall.
    if (Query->Terrain.IsTraversable(edge->Left) || Query->Terrain.IsTraversable(edge->Right)) {
      result.emplace_back(pool.GetFromPool())
          ->Set(*Query, this, edge, edge->GetOther(*CurrentVertex));
    }
  }
}

std::vector<Vector3> NavPostProcess::ExtractWaypoints(
    const NavQuery& query, std::span<const NavSearchState* const> states) {
  std::vector<Vector3> waypoints;
  for (const NavSearchState* state : states) waypoints.push_back(state->CurrentVertex->Position);
  waypoints.push_back(query.End);
  std::ranges::reverse(waypoints);
  return waypoints;
}

std::vector<Vector3> NavCornerCutProcess::ExtractWaypoints(
    const NavQuery& query, std::span<const NavSearchState* const> states, const SeesFloor& sees) {
  std::vector<Vector3> way = {query.Start};
  for (const NavSearchState* state : states) {
    const Vertex& vertex = *state->CurrentVertex;
    way.push_back(vertex.Position +
                  FindOpenSide(query.Terrain, vertex) * CORNER_CUT_OFFSET_MAGNITUDE);
  }
  way.push_back(query.End);

  // Finds the shortest path over some or all points of `way`, in their order.
  struct Reached {
    float Distance = std::numeric_limits<float>::infinity();
    size_t From = 0;
  };
  std::vector<Reached> reached(way.size());
  reached[0].Distance = 0;
  for (size_t to = 1; to < way.size(); to++) {
    for (size_t from = 0; from < to; from++) {
      const float distance = reached[from].Distance + Length(way[to] - way[from]);
      // Comes before `sees`, which can be costly, so that only a shorter way is looked at.
      if (distance >= reached[to].Distance) continue;
      // Neighbours are joined without asking, so each point has a predecessor and the walk back
      // below ends at index 0.
      if (from + 1 == to || sees(way[from], way[to])) reached[to] = {distance, from};
    }
  }
  std::vector<Vector3> waypoints;
  for (size_t at = way.size() - 1; at > 0; at = reached[at].From) waypoints.push_back(way[at]);
  return waypoints;
}

}  // namespace Vantor
