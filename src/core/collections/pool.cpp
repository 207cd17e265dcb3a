/*
 * Hands out idle objects, newest return first, and creates one when none is idle. `objects_` owns
 * all of a pool's objects, while `idle_` only points to those that can be handed out;
 * `is_in_pool_` must agree with it, since it is what catches repeated returns.
 */
#include "core/collections/pool.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace Pellix::inline Collections {

void AnyPool::SetCapacity(int capacity) {
  while (GetSize() < capacity) {
    IPoolable& object = Create();
    object.is_in_pool_ = true;
    idle_.push_back(&object);
  }
}

IPoolable* AnyPool::Take() {
  IPoolable* object = nullptr;
  if (idle_.empty()) {
    object = &Create();
  } else {
    object = idle_.back();
    idle_.pop_back();
  }
  object->is_in_pool_ = false;
  object->OnGetFromPool();
  return object;
}

void AnyPool::ReturnToPool(IPoolable* object) {
  if (!object) throw Exception("Cannot return null to pool");
  // An object that no pool made has a null `pool_` and is rejected here too.
  if (object->pool_ != this) {
    throw Exception(IsOfItsClass(*object) ? "Cannot return object from another pool"
                                          : "Cannot return different type to pool");
  }
  if (object->is_in_pool_) throw Exception("Cannot return object to pool repeatedly");
  object->is_in_pool_ = true;
  object->OnReturnToPool();
  // Added after `OnReturnToPool`, which may take objects from the pool, but must not get this one.
  idle_.push_back(object);
}

void AnyPool::Clear() {
  // Emptying `idle_` first lets `OnClearedFromPool` return other objects without disturbing this
  // loop.
  std::vector<IPoolable*> cleared = std::exchange(idle_, {});
  for (auto object = cleared.rbegin(); object != cleared.rend(); ++object) {
    (*object)->OnClearedFromPool();
  }
  // Destroys only the cleared objects, since others may have been returned meanwhile.
  std::ranges::sort(cleared);
  std::erase_if(objects_, [&](const auto& object) {
    return std::ranges::binary_search(cleared, object.get());
  });
  // Objects still handed out keep their ids, so new ones may repeat them.
  next_id_ = 0;
}

IPoolable& AnyPool::Create() {
  objects_.push_back(generate_());
  IPoolable& object = *objects_.back();
  object.pool_ = this;
  object.id_in_pool_ = next_id_++;
  return object;
}

}  // namespace Pellix::inline Collections
