/*
 * Keeps the triangles as they were set, and a world-space copy that `Place` rebuilds when the
 * collider is updated. The casts and touch tests read only that copy, one triangle after the
 * other, so they see the object as it was at the last update.
 */
#include "platform/shapes/mesh_collider.h"

#include <algorithm>

#include "platform/scenes/transform.h"

namespace Pellix::inline Platform {

void MeshCollider::SetTriangles(std::span<const Triangle> triangles) {
  triangles_.assign(triangles.begin(), triangles.end());
  placed_.reserve(triangles_.size());
  MarkChanged();
}

std::optional<Impact> MeshCollider::CastSphere(const Vector3& origin, const Vector3& direction,
                                               float radius) const {
  std::optional<Impact> nearest;
  // A sphere that already touches the surface at its start hits nothing. Rays skip this test, as
  // there is no inside to start in.
  if (radius > 0 && TouchesSphere(origin, radius)) return nearest;
  for (const Triangle& triangle : placed_) {
    KeepNearer(nearest, triangle.CastSphere(origin, direction, radius));
  }
  return nearest;
}

bool MeshCollider::TouchesSphere(const Vector3& center, float radius) const {
  return std::ranges::any_of(placed_,
                             [&](const Triangle& t) { return t.TouchesSphere(center, radius); });
}

bool MeshCollider::TouchesBox(const Vector3& center, const Vector3& half_size) const {
  return std::ranges::any_of(placed_,
                             [&](const Triangle& t) { return t.TouchesBox(center, half_size); });
}

std::optional<Bounds> MeshCollider::Place(const Transform& transform) {
  const Affine& world = transform.GetWorld();
  placed_.clear();
  Box box;
  for (const Triangle& local : triangles_) {
    const Triangle triangle = {world * local.A, world * local.B, world * local.C};
    // Skipped before `box.Add`, so that such a triangle doesn't widen the bounds either.
    if (triangle.GetNormal() == Vector3()) continue;
    placed_.push_back(triangle);
    for (const Vector3& corner : {triangle.A, triangle.B, triangle.C}) box.Add(corner);
  }
  return placed_.empty() ? std::nullopt : std::optional(box.GetBounds());
}

}  // namespace Pellix::inline Platform
