#pragma once

#include <span>
#include <vector>

#include "platform/shapes/collider.h"

namespace Pellix::inline Platform {

struct RayHit {
  Vector3 Point;
  /// Out of the surface, of length 1.
  Vector3 Normal;
  /// From the ray's origin.
  float Distance = 0;
  Ref<Platform::Collider> Collider;
};

/// Finds colliders. Every change made before a query counts: places and sizes, layers, what is
/// enabled, active or destroyed.
///
/// Bit n of a mask stands for layer n. Distances and sizes may be infinite; what is not a number
/// finds nothing, nor does a negative size. Touching counts. Buffers get at most what fits: the
/// functions return how many entries they have written, in an order that only depends on the scene.
class Shapes {
 public:
  // A ray does not hit a shape in which it starts; one that it enters right from the surface it
  // does. Of `direction` the length does not matter, but without any there are no hits.

  /// The first that `CastAll` would give. `hit` changes only when there is one.
  static bool CastNearest(const Vector3& origin, const Vector3& direction, float distance,
                          uint32_t mask, RayHit& hit);
  /// Each collider once, by distance, then by number.
  static int CastAll(const Vector3& origin, const Vector3& direction, float distance, uint32_t mask,
                     std::span<RayHit> hits);
  /// The same for a sphere that moves; it does not hit what it touches at the start. A hit's
  /// distance is how far it has come, its point where the two touch.
  static int CastSphere(const Vector3& origin, float radius, const Vector3& direction,
                        float distance, uint32_t mask, std::span<RayHit> hits);

  // Sorted by the colliders' numbers.

  static int FindInSphere(const Vector3& center, float radius, uint32_t mask,
                          std::span<Ref<Collider>> colliders);
  static std::vector<Ref<Collider>> FindInSphere(const Vector3& center, float radius,
                                                 uint32_t mask);
  /// The box lies along the axes of the world.
  static int FindInBox(const Vector3& center, const Vector3& half_size, uint32_t mask,
                       std::span<Ref<Collider>> colliders);
  static std::vector<Ref<Collider>> FindInBox(const Vector3& center, const Vector3& half_size,
                                              uint32_t mask);

  // The polygons alone, seen from above: x and z are the two coordinates.

  /// The one with the lowest number, or null.
  static Ref<Collider> FindAtPoint2D(Vector2 point, uint32_t mask);
  /// As `CastAll`, but polygons around the origin are hit, at distance 0. Points have the height 0.
  static int CastAll2D(Vector2 origin, Vector2 direction, float distance, uint32_t mask,
                       std::span<RayHit> hits);
};

}  // namespace Pellix::inline Platform
