/*
 * Answers ray, moving-sphere and overlap queries about colliders. A query clears the shared list
 * found, asks a ColliderSet for candidates, keeps those that pass the collider's own test, and
 * then sorts them into the caller's buffer or a new vector. 3D queries use the solids; 2D ones use
 * the polygons and turn (x, y) into (x, 0, y). As all queries share one list, each must deliver
 * its results before the next starts, and they must not run in parallel.
 */
#include "platform/shapes/shapes.h"

#include <algorithm>

#include "platform/shapes/collider_set.h"
#include "platform/shapes/colliders.h"

namespace Pellix::inline Platform {

namespace {

struct Found {
  Platform::Collider* Collider;
  Impact At;

  // The number breaks ties, because partial_sort is not stable: two boxes hit at distance 4 would
  // otherwise come in an unspecified order.
  bool operator<(const Found& other) const {
    if (At.Distance != other.At.Distance) return At.Distance < other.At.Distance;
    return Collider->GetNumber() < other.Collider->GetNumber();
  }
};

/// The last query's results; kept to reuse the memory.
std::vector<Found> found;

/// Writes the first results, sorted, until `buffer` is full. Returns how many it has written.
template <class T>
int Deliver(std::span<T> buffer, const auto& make_entry) {
  const size_t count = std::min(buffer.size(), found.size());
  // Orders only what fits: with 5 results and a buffer of 2, the first 2 are in place and the
  // other 3 stay unsorted.
  std::partial_sort(found.begin(), found.begin() + count, found.end());
  std::transform(found.begin(), found.begin() + count, buffer.begin(), make_entry);
  return static_cast<int>(count);
}

/// Like `Normalized`, but works for very short and long vectors, too. Zero stays zero.
Vector3 DirectionOf(const Vector3& v) {
  // Bringing the largest component to 1 or -1 keeps the squares in range: 1e30 squared would
  // overflow a float, 1e-30 squared would become 0.
  const float largest = std::max({std::abs(v.X), std::abs(v.Y), std::abs(v.Z)});
  return largest > 0 ? Normalized(v / largest) : Vector3();
}

/// Casts a ray if `radius` is 0, else a sphere, for which `set` must be `GetSolids()`.
int Cast(ColliderSet& set, const Vector3& origin, float radius, const Vector3& direction,
         float distance, uint32_t mask, std::span<RayHit> hits) {
  const Vector3 along = DirectionOf(direction);
  found.clear();
  // The negated comparisons also refuse NaN, which an infinite direction turns into when it is
  // divided by its largest component.
  if (!IsFinite(origin) || !(radius >= 0) || !(Dot(along, along) > 0)) return 0;
  for (Collider* collider : set.FindAlong(origin, along, radius, distance, mask)) {
    const std::optional<Impact> impact =
        radius > 0 ? static_cast<const Collider3D*>(collider)->CastSphere(origin, along, radius)
                   : collider->Cast(origin, along);
    // A hit at exactly the given distance counts; a NaN distance fails the comparison and so drops
    // every hit.
    if (impact && impact->Distance <= distance) found.push_back({collider, *impact});
  }
  return Deliver(hits, [&](const Found& hit) {
    Vector3 point = origin + along * hit.At.Distance;
    // Moves from the sphere's center to the surface: with radius 1, a center stopped at x = 8 by a
    // face with normal (-1, 0, 0) gives x = 9.
    if (radius > 0) point -= hit.At.Normal * radius;
    return RayHit{point, hit.At.Normal, hit.At.Distance, hit.Collider};
  });
}

void FindTouched(const Vector3& center, const Vector3& half_size, uint32_t mask,
                 const auto& touches) {
  found.clear();
  if (!IsFinite(center) || !(half_size.X >= 0 && half_size.Y >= 0 && half_size.Z >= 0)) return;
  ColliderSet& solids = ColliderSet::GetSolids();
  for (Collider* collider : solids.FindIn({center, half_size}, mask)) {
    if (touches(*static_cast<const Collider3D*>(collider))) {
      // The impact stays empty, so only the collider numbers decide the order.
      found.push_back({collider, {}});
    }
  }
}

void FindTouchedBySphere(const Vector3& center, float radius, uint32_t mask) {
  // The box around the sphere picks the candidates; one near a corner of it can still fail
  // TouchesSphere. A negative or NaN radius is refused as a half size.
  FindTouched(center, Vector3::One() * radius, mask,
              [&](const Collider3D& shape) { return shape.TouchesSphere(center, radius); });
}

void FindTouchedByBox(const Vector3& center, const Vector3& half_size, uint32_t mask) {
  FindTouched(center, half_size, mask,
              [&](const Collider3D& shape) { return shape.TouchesBox(center, half_size); });
}

int DeliverColliders(std::span<Ref<Collider>> colliders) {
  return Deliver(colliders, [](const Found& touched) { return touched.Collider; });
}

std::vector<Ref<Collider>> DeliverNewList() {
  // Sized from the list, so nothing is cut off; FindTouched must have filled it before.
  std::vector<Ref<Collider>> colliders(found.size());
  DeliverColliders(colliders);
  return colliders;
}

}  // namespace

bool Shapes::CastNearest(const Vector3& origin, const Vector3& direction, float distance,
                         uint32_t mask, RayHit& hit) {
  return CastAll(origin, direction, distance, mask, {&hit, 1}) > 0;
}

int Shapes::CastAll(const Vector3& origin, const Vector3& direction, float distance, uint32_t mask,
                    std::span<RayHit> hits) {
  return CastSphere(origin, 0, direction, distance, mask, hits);
}

int Shapes::CastSphere(const Vector3& origin, float radius, const Vector3& direction,
                       float distance, uint32_t mask, std::span<RayHit> hits) {
  return Cast(ColliderSet::GetSolids(), origin, radius, direction, distance, mask, hits);
}

int Shapes::FindInSphere(const Vector3& center, float radius, uint32_t mask,
                         std::span<Ref<Collider>> colliders) {
  FindTouchedBySphere(center, radius, mask);
  return DeliverColliders(colliders);
}

std::vector<Ref<Collider>> Shapes::FindInSphere(const Vector3& center, float radius,
                                                uint32_t mask) {
  FindTouchedBySphere(center, radius, mask);
  return DeliverNewList();
}

int Shapes::FindInBox(const Vector3& center, const Vector3& half_size, uint32_t mask,
                      std::span<Ref<Collider>> colliders) {
  FindTouchedByBox(center, half_size, mask);
  return DeliverColliders(colliders);
}

std::vector<Ref<Collider>> Shapes::FindInBox(const Vector3& center, const Vector3& half_size,
                                             uint32_t mask) {
  FindTouchedByBox(center, half_size, mask);
  return DeliverNewList();
}

Ref<Collider> Shapes::FindAtPoint2D(Vector2 point, uint32_t mask) {
  RayHit hit;
  // The direction only has to be other than zero. At length 0, just the polygons at the point are
  // hit, all at distance 0, so the lowest number wins.
  CastAll2D(point, {1, 0}, 0, mask, {&hit, 1});
  return hit.Collider;
}

int Shapes::CastAll2D(Vector2 origin, Vector2 direction, float distance, uint32_t mask,
                      std::span<RayHit> hits) {
  return Cast(ColliderSet::GetPolygons(), {origin.X, 0, origin.Y}, 0, {direction.X, 0, direction.Y},
              distance, mask, hits);
}

}  // namespace Pellix::inline Platform
