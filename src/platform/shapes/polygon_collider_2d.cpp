/*
 * Projects the path onto the plane at height 0 and casts rays against its edges. `Place` fills
 * `corners_` and gives no bounds for a shape without area; `Cast` then walks the edges, and finds
 * in one pass both the nearest crossing and, by counting, whether the ray starts inside.
 */
#include "platform/shapes/polygon_collider_2d.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "platform/scenes/transform.h"
#include "platform/shapes/collider_set.h"

namespace Pellix::inline Platform {

ColliderSet& PolygonCollider2D::GetSet() const { return ColliderSet::GetPolygons(); }

void PolygonCollider2D::SetPath(std::span<const Vector2> path) {
  path_.assign(path.begin(), path.end());
  MarkChanged();
}

std::optional<Bounds> PolygonCollider2D::Place(const Transform& transform) {
  corners_.clear();
  for (const Vector2& point : path_) {
    const Vector3 corner = transform.ToWorld({point.X, 0, point.Y});
    corners_.push_back({corner.X, 0, corner.Z});
  }
  if (corners_.empty()) return std::nullopt;
  const Vector3& first = corners_[0];
  Box box;
  box.Add(first);
  float area = 0;
  for (size_t i = 1; i < corners_.size(); i++) {
    const Vector3& corner = corners_[i];
    // Sums twice the signed area, as triangles around the first corner; a unit square gives 2 or
    // -2, depending on the order of its corners.
    area += Cross(corners_[i - 1] - first, corner - first).Y;
    box.Add(corner);
  }
  // Also false when a corner is not a number.
  const bool has_area = std::abs(area) > 0;
  return has_area ? std::optional(box.GetBounds()) : std::nullopt;
}

std::optional<Impact> PolygonCollider2D::Cast(const Vector3& origin,
                                              const Vector3& direction) const {
  // Two polygons with a common edge must agree on where a ray crosses it, or rays could slip
  // through between them. So only the corners' positions relative to the ray decide that.
  struct Corner {
    Vector3 Position;
    float Ahead, Aside;
  };
  const auto see = [&](const Vector3& position) {
    const Vector3 offset = position - origin;
    return Corner{position, Dot(offset, direction), Cross(direction, offset).Y};
  };
  float nearest = std::numeric_limits<float>::infinity();
  Vector3 nearest_edge;
  bool is_inside = false;
  Corner a = see(corners_.back());
  for (const Vector3& position : corners_) {
    const Corner b = std::exchange(a, see(position));
    const auto [right, left] = std::minmax(a.Aside, b.Aside);
    if (right > 0 || left < 0 || right == left) continue;
    // With one corner 2 ahead and 1 to one side, the other 4 ahead and 1 to the other side, the
    // crossing is at (2 * 1 + 4 * 1) / 2 = 3.
    const float distance = (a.Ahead * b.Aside - b.Ahead * a.Aside) / (b.Aside - a.Aside);
    if (distance < 0) continue;
    // An odd number of crossings ahead means inside. A corner right on the ray counts as not
    // positive, so two edges that pass from one side to the other there flip this once, not twice.
    if ((a.Aside > 0) != (b.Aside > 0)) is_inside = !is_inside;
    if (distance >= nearest) continue;
    nearest = distance;
    nearest_edge = b.Position - a.Position;
  }
  if (is_inside) return Impact{0, -direction};
  if (std::isinf(nearest)) return std::nullopt;
  const Vector3 normal = Normalized({nearest_edge.Z, 0, -nearest_edge.X});
  return Impact{nearest, Dot(normal, direction) > 0 ? -normal : normal};
}

}  // namespace Pellix::inline Platform
