#pragma once

#include <span>
#include <vector>

#include "platform/math/rect.h"

namespace Pellix::inline Geometry {

/// A closed outline on the ground; `Vector2` holds the world's x and z.
class Polygon {
 public:
  /// Throws when there are no vertices.
  explicit Polygon(std::vector<Vector2> positions);
  explicit Polygon(std::span<const Vector3> positions);

  const std::vector<Vector2>& GetPositions() const { return positions_; }
  /// The mean of the vertices.
  Vector2 GetCenter() const { return center_; }
  const Rect& GetAABB() const { return aabb_; }

  /// Moves the outline along the ground; the height of `delta` is ignored.
  void Move(const Vector3& delta);
  /// Moves each vertex to the world position that `get_position` returns for its index.
  void MoveVertices(auto&& get_position) {
    for (size_t i = 0; i < positions_.size(); i++) {
      const Vector3 position = get_position(i);
      positions_[i] = {position.X, position.Z};
    }
    Measure();
  }

  /// By the even-odd rule; whether a point on the outline is inside depends on the side it lies on.
  bool IsPointInside(Vector2 point) const;
  bool IsPointInside(const Vector3& point) const {
    return IsPointInside(Vector2{point.X, point.Z});
  }

 private:
  void Measure();

  std::vector<Vector2> positions_;
  Vector2 center_;
  Rect aabb_;
};

}  // namespace Pellix::inline Geometry
