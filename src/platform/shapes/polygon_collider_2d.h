#pragma once

#include <span>
#include <vector>

#include "platform/math/vector.h"
#include "platform/shapes/collider.h"

namespace Pellix::inline Platform {

/// An area of the x-z plane, seen from above: heights do not count.
class PolygonCollider2D final : public CopyableComponent<PolygonCollider2D, Collider> {
 public:
  /// The corners, as x and z, clockwise or counterclockwise.
  std::span<const Vector2> GetPath() const { return path_; }
  void SetPath(std::span<const Vector2> path);

  /// A ray that starts inside hits at distance 0, unlike with 3D colliders.
  std::optional<Impact> Cast(const Vector3& origin, const Vector3& direction) const override;

 private:
  ColliderSet& GetSet() const override;
  std::optional<Bounds> Place(const Transform& transform) override;

  std::vector<Vector2> path_;
  /// The path in the world, at height 0.
  std::vector<Vector3> corners_;
};

}  // namespace Pellix::inline Platform
