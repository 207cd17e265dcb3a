#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "platform/shapes/solid.h"

namespace Pellix::inline Platform {

class Collider;

/// The colliders that can be found now. Their bounds lie side by side, and a query tests four at
/// once: among the few hundred shapes of a battle that is faster than to climb a tree, which would
/// have to be mended whenever something moves. The next query places anew what has changed.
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
    /// The bit of each one's layer; 0 where there is nothing to find.
    Ints Layers = {};
    /// A bit for each that has to be placed anew.
    uint32_t Changed = 0;
  };

  template <class Meets>
  std::span<Collider* const> Find(uint32_t mask, const Meets& meets);
  void PlaceChanged(size_t block_index);

  std::vector<Block> blocks_;
  std::vector<Collider*> colliders_;
  std::vector<Collider*> found_;
};

}  // namespace Pellix::inline Platform
