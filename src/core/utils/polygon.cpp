/*
 * Keeps an outline on the ground together with its center and bounding box, and tests points
 * against it. Both derived values come from `Measure`, which the constructors and every change of
 * the vertices must end with. It also rejects an empty outline, which `IsPointInside` relies on
 * when it reads the last vertex.
 */
#include "core/utils/polygon.h"

#include <algorithm>

#include "platform/system/exception.h"

namespace Pellix::inline Geometry {

static std::vector<Vector2> ToGround(std::span<const Vector3> positions) {
  std::vector<Vector2> ground;
  for (const Vector3& position : positions) ground.push_back({position.X, position.Z});
  return ground;
}

Polygon::Polygon(std::vector<Vector2> positions) : positions_(std::move(positions)) { Measure(); }
Polygon::Polygon(std::span<const Vector3> positions) : Polygon(ToGround(positions)) {}

void Polygon::Move(const Vector3& delta) {
  for (Vector2& position : positions_) position = position + Vector2{delta.X, delta.Z};
  Measure();
}

bool Polygon::IsPointInside(Vector2 point) const {
  // True only if all vertices lie at the origin; the loop then finds no crossing and the result is
  // false.
  const bool is_flat = aabb_.X == 0 && aabb_.Y == 0 && aabb_.Width == 0 && aabb_.Height == 0;
  if (!is_flat && !aabb_.Contains(point)) return false;
  bool is_inside = false;
  // Starting from the last vertex includes the edge that closes the outline.
  Vector2 previous = positions_.back();
  for (const Vector2 current : positions_) {
    // A vertex straight below the point counts as right of it, so no crossing is counted twice.
    if ((current.X < point.X) != (previous.X < point.X)) {
      const Vector2 left = current.X < previous.X ? current : previous;
      const Vector2 right = current.X < previous.X ? previous : current;
      const float slope = (right.Y - left.Y) / (right.X - left.X);
      // Counts the edges below the point; an odd number means inside. In a square from (0, 0) to
      // (4, 4), the point (1, 2) has only the bottom edge below it. The edge's ends lie on
      // different sides of the point's x, so the slope never divides by zero.
      if (point.Y > point.X * slope + (previous.Y - previous.X * slope)) is_inside = !is_inside;
    }
    previous = current;
  }
  return is_inside;
}

void Polygon::Measure() {
  if (positions_.empty()) throw ArgumentException("Invalid Polygon.");
  // Starting from a vertex instead of zero keeps the origin out of the box.
  Vector2 min = positions_[0];
  Vector2 max = positions_[0];
  Vector2 sum;
  for (const Vector2 position : positions_) {
    min = {std::min(min.X, position.X), std::min(min.Y, position.Y)};
    max = {std::max(max.X, position.X), std::max(max.Y, position.Y)};
    sum = sum + position;
  }
  const auto count = static_cast<float>(positions_.size());
  center_ = {sum.X / count, sum.Y / count};
  aabb_ = {min.X, min.Y, max.X - min.X, max.Y - min.Y};
}

}  // namespace Pellix::inline Geometry
