#include "platform/shapes/colliders.h"

#include <algorithm>
#include <utility>

#include "platform/shapes/collider_set.h"
#include "platform/transform.h"

namespace Pellix::inline Platform {

ColliderSet& SolidCollider::GetSet() const { return ColliderSet::GetSolids(); }

std::optional<WorldBox> SolidCollider::Place(const Transform& transform) {
  const Affine& world = transform.GetWorld();
  solid_ = ScaledBy({Length(world.AxisX), Length(world.AxisY), Length(world.AxisZ)});
  if (solid_.IsEmpty()) return std::nullopt;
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
  return {{0, std::max(half_height - radius, 0.0F), 0}, radius};
}

ColliderSet& PolygonCollider2D::GetSet() const { return ColliderSet::GetPolygons(); }

void PolygonCollider2D::SetPath(std::span<const Vector2> path) {
  path_.assign(path.begin(), path.end());
  MarkChanged();
}

std::optional<WorldBox> PolygonCollider2D::Place(const Transform& transform) {
  corners_.clear();
  for (const Vector2& point : path_) {
    const Vector3 corner = transform.ToWorld({point.X, 0, point.Y});
    corners_.push_back({corner.X, 0, corner.Z});
  }
  if (corners_.empty()) return std::nullopt;
  WorldBox bounds{corners_[0], corners_[0]};
  float area = 0;
  for (size_t i = 0; i < corners_.size(); i++) {
    const Vector3& corner = corners_[i];
    area += Cross(corners_[i > 0 ? i - 1 : 0] - corners_[0], corner - corners_[0]).Y;
    bounds.Min = {std::min(bounds.Min.X, corner.X), 0, std::min(bounds.Min.Z, corner.Z)};
    bounds.Max = {std::max(bounds.Max.X, corner.X), 0, std::max(bounds.Max.Z, corner.Z)};
  }
  if (area == 0) return std::nullopt;
  return bounds;
}

std::optional<Impact> PolygonCollider2D::Cast(const Vector3& origin,
                                              const Vector3& direction) const {
  // Two polygons with a common edge must agree on what lies to its left and right, or a ray could
  // slip through between them. So everything follows from how each corner lies to the ray.
  struct Corner {
    float Ahead, Aside;
  };
  const auto see = [&](const Vector3& corner) {
    const Vector3 offset = corner - origin;
    return Corner{Dot(offset, direction), Cross(direction, offset).Y};
  };
  std::optional<Impact> nearest;
  bool is_inside = false;
  Vector3 last = corners_.back();
  for (const Vector3& corner : corners_) {
    const Corner a = see(last);
    const Corner b = see(corner);
    const Vector3 edge = corner - std::exchange(last, corner);
    const auto [left, right] = std::minmax(a.Aside, b.Aside);
    if (left > 0 || right < 0 || left == right) continue;
    const float distance = (a.Ahead * b.Aside - b.Ahead * a.Aside) / (b.Aside - a.Aside);
    if (distance < 0) continue;
    if ((a.Aside > 0) != (b.Aside > 0)) is_inside = !is_inside;
    if (nearest && nearest->Distance <= distance) continue;
    const Vector3 normal = Normalized({edge.Z, 0, -edge.X});
    nearest = {distance, Dot(normal, direction) > 0 ? -normal : normal};
  }
  if (is_inside) return Impact{0, -direction};
  return nearest;
}

}  // namespace Pellix::inline Platform
