#pragma once

#include <span>
#include <vector>

#include "platform/shapes/colliders.h"
#include "platform/shapes/triangle.h"

namespace Pellix::inline Platform {

/// A surface of triangles, which is hit from both sides and has no inside. Every query that comes
/// near may test all triangles, so use it for simple shapes, not for art.
class MeshCollider final : public CopyableComponent<MeshCollider, Collider3D> {
 public:
  std::span<const Triangle> GetTriangles() const { return triangles_; }
  void SetTriangles(std::span<const Triangle> triangles);

  std::optional<Impact> Cast(const Vector3& origin, const Vector3& direction) const override {
    return CastSphere(origin, direction, 0);
  }
  std::optional<Impact> CastSphere(const Vector3& origin, const Vector3& direction,
                                   float radius) const override;
  bool TouchesSphere(const Vector3& center, float radius) const override;
  bool TouchesBox(const Vector3& center, const Vector3& half_size) const override;

 private:
  std::optional<Bounds> Place(const Transform& transform) override;

  std::vector<Triangle> triangles_;
  /// The triangles that have an area, in world space.
  std::vector<Triangle> placed_;
};

}  // namespace Pellix::inline Platform
