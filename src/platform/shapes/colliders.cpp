/*
 * Turns the sizes set in the object's space into a `Solid` in world units, which the casts and
 * touch tests then use, and assigns 3D colliders to the set of solids.
 */
#include "platform/shapes/colliders.h"

#include <algorithm>

#include "platform/scenes/transform.h"
#include "platform/shapes/collider_set.h"

namespace Pellix::inline Platform {

ColliderSet& Collider3D::GetSet() const { return ColliderSet::GetSolids(); }

std::optional<Bounds> SolidCollider::Place(const Transform& transform) {
  const Affine& world = transform.GetWorld();
  solid_ = ScaledBy({Length(world.AxisX), Length(world.AxisY), Length(world.AxisZ)});
  if (solid_.IsEmpty()) return std::nullopt;
  // The scale is already in the sizes, so the space only turns and moves.
  solid_.Space = Affine::Place(world * center_, transform.GetRotation(), Vector3::One());
  return solid_.GetBounds();
}

Solid BoxCollider::ScaledBy(const Vector3& scale) const { return {Scale(size_, scale) / 2}; }

Solid SphereCollider::ScaledBy(const Vector3& scale) const {
  return {{}, radius_ * std::max({scale.X, scale.Y, scale.Z})};
}

Solid CapsuleCollider::ScaledBy(const Vector3& scale) const {
  const float half_height = height_ * scale.Y / 2;
  const float radius = radius_ * std::max(scale.X, scale.Z);
  if (!(half_height > 0)) return {};
  // A height of 2 and a radius of 0.5 at scale 1 leave 1 - 0.5 = 0.5 for the straight half.
  return {{0, std::max(half_height - radius, 0.0F), 0}, radius};
}

}  // namespace Pellix::inline Platform
