/*
 * Answers questions about positions and moves by 2D queries against the triangle colliders.
 * `FindTriangle` looks up one point; `RaycastTriangle` follows a straight line over adjoining
 * triangles to the last one that the walker may enter. Comparing the two tells whether a move
 * arrives: `AdjustMove` bends it at walls until it does, and `GetPath` searches the mesh only if
 * the straight line fails. Regions are found by triangle index, so `Set` has to get those of the
 * current mesh.
 */
#include "entities/navigation/navigation_manager.h"

#include "camera_input/camera_layer.h"
#include "core/logging/debug.h"
#include "core/utils/math_utils.h"
#include "entities/map/shared_map.h"
#include "entities/navigation/nav_colliders.h"
#include "game/game_service.h"
#include "platform/shapes/collider.h"

namespace Vantor {
namespace {

constexpr uint32_t kNavigationMask = CameraLayer::ToMask(CameraLayer::NAVIGATION);
constexpr float kWallOffset = NavigationManager::WALL_SLIDE_OFFSET_MAGNITUDE;

/// The edge at which a move leaves a triangle.
struct Offender {
  const Vantor::Edge* Edge = nullptr;
  MathUtils::Crossing Crossing;
};

Offender FindOffender(const Triangle& triangle, const Vector3& start, const Vector3& end) {
  Offender last;
  for (const Edge* edge : {triangle.AB, triangle.BC, triangle.CA}) {
    if (!edge->Intersects(start, end)) continue;
    const auto crossing = MathUtils::IntersectLineSegments(edge->First.Position,
                                                           edge->Second.Position, 0, start, end, 0);
    // A move that began in another triangle can cross two edges of this one, on entry and on exit,
    // so the first edge found isn't enough.
    if (crossing.IsHit && (!last.Edge || crossing.U > last.Crossing.U)) last = {edge, crossing};
  }
  return last;
}

/// `direction` or its opposite, whichever leads from `origin` to the side of `point`.
Vector3 PointToward(const Vector3& direction, const Vector3& origin, const Vector3& point) {
  const Vector3 back = origin - point;
  return back.X * direction.X + back.Z * direction.Z > 0 ? -direction : direction;
}

Vector3 Slide(const Vector3& start, const Vector3& end, const Offender& wall) {
  const Vector3 first = wall.Edge->First.Position;
  const Vector3 delta = wall.Edge->GetDelta();
  const auto project = [&](const Vector3& v) {
    return delta * (Dot(v, delta) / Dot(delta, delta));
  };
  const Vector3 push = PointToward(Normalized({-delta.Z, 0, delta.X}), first, start) * kWallOffset;
  const Vector3 move = end - start;
  const Vector3 along = project(move);
  // Squares are compared to save roots. The move (6, 0, 1) against a wall along z has 1 of 37
  // parallel to it, less than 37 * 0.1089 = 4.03, so it stops beside the wall, level with its
  // start.
  if (Dot(along, along) <
      Dot(move, move) * NavigationManager::WALL_SLIDE_RESOLUTION_THRESHOLD_SQR) {
    return first + push + project(start - first);
  }
  // The whole length of the move goes along the wall from the crossing, not just the rest: a move
  // of length 5 that meets the wall at x = 6 ends at x = 11.
  return first + delta * wall.Crossing.T + push + Normalized(along) * Length(move);
}

/// The end of a move that has slid along one wall into another.
Vector3 StopInCorner(const Vector3& start, const Edge& previous, const Edge& wall) {
  const Vertex& corner = previous.HasRef(wall.First) ? wall.First : wall.Second;
  // Without a common vertex there is no corner to stop in, so the move is given up.
  if (!previous.HasRef(corner)) return start;
  const Vector3 middle = Normalized(previous.GetOther(corner).Position - corner.Position) +
                         Normalized(wall.GetOther(corner).Position - corner.Position);
  return corner.Position + Normalized(PointToward(middle, corner.Position, start)) * kWallOffset;
}

}  // namespace

void NavigationManager::Set(std::vector<NavRegion> regions) {
  regions_ = std::move(regions);
  raycast_hits_.resize(MAX_RAYCAST_HITS);
}

const NavRegion* NavigationManager::RegionAt(const Vector3& position) const {
  return GetRegion(FindTriangle(position));
}

bool NavigationManager::IsValidLocation(const Vector3& position,
                                        const NavCriteria& criteria) const {
  const NavRegion* region = RegionAt(position);
  return region && region->IsTraversable(criteria);
}

float NavigationManager::GetHeightAt(const Vector3& position) const {
  const Triangle* triangle = FindTriangle(position);
  return triangle ? triangle->HeightAt(position) : position.Y;
}

const NavRegion* NavigationManager::RaycastRegion(const Vector3& start, const Vector3& end,
                                                  const NavCriteria& criteria) {
  return GetRegion(RaycastTriangle(start, end, criteria));
}

Vector3 NavigationManager::AdjustMove(const Vector3& start, Vector3 end,
                                      const NavCriteria& criteria) {
  constexpr int kMaxResolutions = 2;
  const Edge* previous = nullptr;
  for (int resolutions = 0;; resolutions++) {
    const Triangle* reached = RaycastTriangle(start, end, criteria);
    // Null means that the start isn't on floor open to the walker. The same triangle means that
    // nothing stopped the move.
    if (!reached || reached == FindTriangle(end)) return end;
    // The move still fails after a slide and a stop in a corner, so the walker stays where it is.
    if (resolutions == kMaxResolutions) return start;
    const Offender wall = FindOffender(*reached, start, end);
    if (wall.Edge) {
      end = previous ? StopInCorner(start, *previous, *wall.Edge) : Slide(start, end, wall);
    }
    previous = wall.Edge;
  }
}

std::optional<std::vector<Vector3>> NavigationManager::GetPath(const Vector3& start,
                                                               const Vector3& end,
                                                               const NavCriteria& criteria) {
  if (!GameService::Get().Map->GetNavMesh()) {
    Debug::LogWarning("Fixed Map Data is uninitialized!");
    return std::nullopt;
  }
  const NavTerrain terrain{regions_, criteria};
  const Triangle* start_poly = FindTriangle(start);
  const Triangle* end_poly = FindTriangle(end);
  // Rejects null as well, so both pointers can be dereferenced below.
  if (!terrain.IsTraversable(start_poly) || !terrain.IsTraversable(end_poly)) return std::nullopt;
  const auto sees = [&](const Vector3& from, const Vector3& to) {
    const Triangle* reached = RaycastTriangle(from, to, criteria);
    // A point on an outline belongs to several triangles, of which `FindTriangle` returns one;
    // `Contains` accepts the others.
    return reached && (reached->Contains(to) || reached == FindTriangle(to));
  };
  if (sees(start, end)) return std::vector{end};

  // The states point to this local query, so the result must be read before the method returns.
  const NavQuery query{terrain, start, end, *start_poly, *end_poly};
  solver_.Clear();
  solver_.GetStart().Set(query, nullptr, nullptr, start_poly->GetClosestVertexTo(start));
  if (!solver_.FindPath()) return std::nullopt;
  return NavCornerCutProcess::ExtractWaypoints(query, solver_.GetResult(), sees);
}

const Triangle* NavigationManager::GetTriangle(const Ref<Collider>& collider) const {
  const Ref<NavPolyRef> poly = collider ? collider->GetObject()->Get<NavPolyRef>() : nullptr;
  // Clearing the regions leaves the colliders in place, so a triangle can be hit that has no
  // region; its index must not reach `regions_`.
  return poly && poly->Triangle->Index < std::ssize(regions_) ? poly->Triangle : nullptr;
}

const Triangle* NavigationManager::FindTriangle(const Vector3& position) const {
  return GetTriangle(Shapes::FindAtPoint2D({position.X, position.Z}, kNavigationMask));
}

const Triangle* NavigationManager::RaycastTriangle(const Vector3& start, const Vector3& end,
                                                   const NavCriteria& criteria) {
  const NavTerrain terrain{regions_, criteria};
  const Vector2 way = {end.X - start.X, end.Z - start.Z};
  const int count =
      Shapes::CastAll2D({start.X, start.Z}, way, Length(way), kNavigationMask, raycast_hits_);
  const Triangle* last = nullptr;
  for (const RayHit& hit : std::span(raycast_hits_).first(static_cast<size_t>(count))) {
    const Triangle* triangle = GetTriangle(hit.Collider);
    // The traversability test comes first as it rejects null. Triangles that share just a corner
    // aren't adjacent, so the walk can end where a line passes exactly through a vertex, as it
    // does at a gap in the floor.
    if (!terrain.IsTraversable(triangle) || (last && !triangle->IsAdjacentTo(*last))) break;
    last = triangle;
  }
  return last;
}

}  // namespace Vantor
