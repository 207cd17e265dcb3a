#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "entities/characters/group_component.h"
#include "entities/entity.h"
#include "platform/shapes/shapes.h"

namespace Vantor {

class ICollisionVolume;

/// Finds the entities inside of volumes. A single instance does all queries, one at a time, and so
/// reuses its memory.
class VolumesManager {
 public:
  /// The most colliders that a query looks at; further ones in the volume are ignored.
  static constexpr int MAX_COLLIDERS = 1024;

  /// Calls `call` once for each entity found, ordered by `Collider::GetNumber`. Bit n of the mask
  /// stands for layer n. The callback may destroy entities, but another query would throw.
  template <class Call>
  void GetAndProcessCollidingEntities(ICollisionVolume& volume, uint32_t layer_mask, Call&& call) {
    const Loan loan(*this, volume);
    FindCollidingEntities(volume, layer_mask);
    for (const EntityHandle& handle : colliding_entities_) {
      if (Entity* entity = handle.Get()) call(*entity);
    }
  }
  /// Like the other overload, but only for entities that count `source` as their enemy.
  template <class Call>
  void GetAndProcessCollidingEntities(ICollisionVolume& volume, uint32_t layer_mask, Entity& source,
                                      Call&& call) {
    const EntityHandle handle(&source);
    GetAndProcessCollidingEntities(volume, layer_mask, [&](Entity& entity) {
      if (handle && GroupComponent::IsEnemy(source, entity)) call(entity);
    });
  }

 private:
  /// Reserves the manager for one query. The destructor ends it, even if something throws.
  class Loan {
   public:
    Loan(VolumesManager& manager, ICollisionVolume& volume);
    Loan(const Loan&) = delete;
    Loan& operator=(const Loan&) = delete;
    ~Loan() { manager_.is_acquired_ = false; }

   private:
    VolumesManager& manager_;
  };

  void FindCollidingEntities(const ICollisionVolume& volume, uint32_t layer_mask);
  /// False if the present query has already found the entity.
  bool NoteEntity(const Entity& entity);

  bool is_acquired_ = false;
  std::vector<EntityHandle> colliding_entities_;
  std::vector<Ref<Collider>> colliders_{MAX_COLLIDERS};
  /// For each entity's id, the last query that has found the entity.
  std::vector<uint64_t> last_seen_;
  uint64_t query_ = 0;
};

/// Finds what a line of sight or fire hits.
class IntersectionManager {
 public:
  /// All colliders that the ray hits, the nearest first. The hits are valid until the next ray.
  std::span<const RayHit> GetAllRaycastResults(const Vector3& start, const Vector3& direction,
                                               float distance, uint32_t layer_mask);

  /// The nearest hit whose entity satisfies `condition`, or that has no entity. The ray goes
  /// through other entities. The condition must not cast rays.
  template <class Condition>
  std::optional<RayHit> Raycast(const Vector3& start, const Vector3& direction, float distance,
                                uint32_t layer_mask, Condition&& condition) {
    for (const RayHit& hit : GetAllRaycastResults(start, direction, distance, layer_mask)) {
      Entity* entity = GetEntity(hit);
      if (!entity || condition(*entity)) return hit;
    }
    return std::nullopt;
  }

  /// Null if the object that was hit has no entity.
  static Entity* GetEntity(const RayHit& hit);

 private:
  std::vector<RayHit> hits_{32};
};

class GroundCheckUtils {
 public:
  static constexpr float DEFAULT_MAX_DISTANCE = 50;

  struct Ground {
    bool IsFound;
    Vector3 Point;
    float Distance;
  };
  /// Looks straight down for scenery. Where there is none the point is `source`, or with
  /// `return_deepest_point` the end of the search.
  static Ground FindGround(const Vector3& source, float max_distance = DEFAULT_MAX_DISTANCE,
                           bool return_deepest_point = false);
};

}  // namespace Vantor
