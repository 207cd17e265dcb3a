#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "platform/shapes/solid.h"

namespace Pellix::inline Platform {

class Collider;

/// A tree of bounding boxes around enabled colliders. A block has the boxes of four colliders, or
/// of four blocks of the level below, and a query tests all four at once. Queries first update
/// changed boxes, and regroup the colliders by position after many changes.
class ColliderSet {
 public:
  static ColliderSet& GetSolids();
  static ColliderSet& GetPolygons();

  void Add(Collider& collider);
  void Remove(Collider& collider);
  void MarkChanged(int place);

  // Find the colliders on the layers of `mask` whose bounds are touched, and a few that are only
  // close, in no order. The list is valid until the next call.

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
    /// The layers of each collider, or of all in each block below; 0 for what can't be found.
    Ints Layers = {};
    /// A bit for each collider or block below whose bounds have to be updated.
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

  /// From the colliders' own blocks up to the single block at the root.
  std::vector<std::vector<Block>> levels_ = {{Block()}};
  std::vector<Collider*> colliders_;
  /// Counts the moves since the last sorting; an addition or removal counts like many moves.
  size_t disorder_ = 0;
  std::vector<Entry> entries_;
  std::vector<Collider*> found_;
};

}  // namespace Pellix::inline Platform
