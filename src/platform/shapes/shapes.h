#pragma once

#include <span>
#include <vector>

#include "platform/shapes/collider.h"

namespace Pellix::inline Platform {

struct RayHit {
  Vector3 Point;
  /// Points to the side from which the ray comes; has length 1.
  Vector3 Normal;
  /// From the ray's origin.
  float Distance = 0;
  Ref<Platform::Collider> Collider;
};

/// Finds colliders. Each query sees all earlier changes of positions, sizes, layers and activity.
///
/// Bit n of a mask stands for layer n. Distances and sizes may be infinite; NaN and negative sizes
/// find nothing. Touching counts. Results beyond the size of a buffer are left out: the functions
/// return how many they have written, in an order that only depends on the scene.
class Shapes {
 public:
  // A ray misses a shape in which it starts, but hits one that it enters from its surface.
  // `direction` may have any length; if it is zero, nothing is hit.

  /// Writes the first hit of `CastAll`. Without one, returns false and leaves `hit` unchanged.
  static bool CastNearest(const Vector3& origin, const Vector3& direction, float distance,
                          uint32_t mask, RayHit& hit);
  /// Writes one hit for each collider, sorted by distance, then by `Collider::GetNumber`.
  static int CastAll(const Vector3& origin, const Vector3& direction, float distance, uint32_t mask,
                     std::span<RayHit> hits);
  /// Like `CastAll`, for a moving sphere, which misses what it touches at the start. `Distance` is
  /// how far the sphere moves until the hit, `Point` where it touches the collider.
  static int CastSphere(const Vector3& origin, float radius, const Vector3& direction,
                        float distance, uint32_t mask, std::span<RayHit> hits);

  // These find the 3D colliders that touch a sphere or box, sorted by `Collider::GetNumber`.

  static int FindInSphere(const Vector3& center, float radius, uint32_t mask,
                          std::span<Ref<Collider>> colliders);
  static std::vector<Ref<Collider>> FindInSphere(const Vector3& center, float radius,
                                                 uint32_t mask);
  /// The box is axis-aligned.
  static int FindInBox(const Vector3& center, const Vector3& half_size, uint32_t mask,
                       std::span<Ref<Collider>> colliders);
  static std::vector<Ref<Collider>> FindInBox(const Vector3& center, const Vector3& half_size,
                                              uint32_t mask);

  // These only find polygons, seen from above: the coordinates are x and z.

  /// The polygon at `point` with the lowest `Collider::GetNumber`, or null.
  static Ref<Collider> FindAtPoint2D(Vector2 point, uint32_t mask);
  /// Like `CastAll`, but hits polygons that contain `origin`, at distance 0. Points have height 0.
  static int CastAll2D(Vector2 origin, Vector2 direction, float distance, uint32_t mask,
                       std::span<RayHit> hits);
};

}  // namespace Pellix::inline Platform
