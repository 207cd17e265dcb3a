#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "platform/shapes/solid.h"

namespace Pellix::inline Platform {

class Collider;

/// The colliders that can be found now. Their bounds lie side by side in blocks, and a query tests
/// four at once; the bounds of four blocks make a block of the level above. That tree has no links
/// that would have to be mended: the next query places anew what has changed, and once much has,
/// puts neighbours side by side again.
class ColliderSet {
 public:
  static ColliderSet& GetSolids();
  static ColliderSet& GetPolygons();

  void Add(Collider& collider);
  void Remove(Collider& collider);
  void MarkChanged(int place);

  // Those on the layers of `mask` whose bounds are met, and a few that are only close, in no order.
  // The list holds until the next call.

  /// `direction` has unit length; `radius` is 0 for a ray.
  std::span<Collider* const> FindAlong(const Vector3& origin, const Vector3& direction,
                                       float radius, float distance, uint32_t mask);
  std::span<Collider* const> FindIn(const Bounds& box, uint32_t mask);

 private:
  static constexpr int WIDTH = 4;
  using Floats = float __attribute__((vector_size(WIDTH * sizeof(float))));
  using Ints = int32_t __attribute__((vector_size(WIDTH * sizeof(int32_t))));

  struct Block {
    /// The lowest x, y and z, then the highest.
    Floats Corners[2][3] = {};
    /// The bits of each one's layers; 0 where there is nothing to find.
    Ints Layers = {};
    /// A bit for each collider whose bounds have to be updated.
    uint32_t Changed = 0;
  };
  struct Entry {
    float Center[3];
    Collider* Shape;
  };

  template <class Meets>
  std::span<Collider* const> Find(uint32_t mask, const Meets& meets);
  template <class Meets>
  void Collect(size_t level, size_t index, int32_t mask, const Meets& meets);

  void AddLevel();
  void PlaceChanged(size_t level, size_t index);
  static void PlaceCollider(Collider& collider, Block& block, int lane);
  static void Enclose(const Block& below, Block& block, int lane);
  void Rearrange();
  static void PutNeighboursTogether(std::span<Entry> entries);

  /// The colliders' own blocks first; the last level has a single one.
  std::vector<std::vector<Block>> levels_ = {{Block()}};
  std::vector<Collider*> colliders_;
  /// How many were moved, added and removed since the last sorting.
  size_t disorder_ = 0;
  std::vector<Entry> entries_;
  std::vector<Collider*> found_;
};

}  // namespace Pellix::inline Platform
