#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "platform/system/exception.h"

namespace Pellix::inline Collections {

class IPoolable;

/// Any pool, for those who give back an object without knowing its class.
class IPool {
 public:
  virtual ~IPool() = default;
  virtual void ReturnToPool(IPoolable* object) = 0;
};

/// Base of what a pool makes and takes back.
class IPoolable {
 public:
  virtual ~IPoolable() = default;

  /// The pool that made the object, or null.
  IPool* GetPool() const { return pool_; }
  /// True while the object lies idle in its pool.
  bool IsInPool() const { return is_in_pool_; }
  /// Counts the pool's objects in the order of making, until the pool is cleared.
  int GetIdInPool() const { return id_in_pool_; }

 protected:
  IPoolable() = default;
  // A copy belongs to no pool.
  IPoolable(const IPoolable&) {}
  IPoolable& operator=(const IPoolable&) { return *this; }

  virtual void OnGetFromPool() {}
  /// Gives up whatever the object holds; it is idle already.
  virtual void OnReturnToPool() {}
  /// The pool is about to destroy the idle object.
  virtual void OnClearedFromPool() {}

 private:
  template <class>
  friend class Pool;

  IPool* pool_ = nullptr;
  bool is_in_pool_ = false;
  int id_in_pool_ = 0;
};

/// Keeps objects for reuse, so that frames make no new ones. The pool owns every object that it
/// made, handed out or not, and must outlive those who take them. Last in, first out.
template <class T>
class Pool : public IPool {
 public:
  using Generator = std::function<std::unique_ptr<T>()>;

  explicit Pool(Generator generate, int initial_capacity = 0) : generate_(std::move(generate)) {
    SetCapacity(initial_capacity);
  }
  Pool(const Pool&) = delete;
  Pool& operator=(const Pool&) = delete;

  /// How many objects lie idle.
  int GetSize() const { return static_cast<int>(idle_.size()); }
  /// How many are handed out.
  int GetUsedCount() const { return static_cast<int>(objects_.size()) - GetSize(); }
  /// Makes objects until so many lie idle; never destroys any.
  void SetCapacity(int capacity) {
    while (GetSize() < capacity) {
      T& object = Create();
      static_cast<IPoolable&>(object).is_in_pool_ = true;
      idle_.push_back(&object);
    }
  }

  T* GetFromPool() {
    T* object = nullptr;
    if (idle_.empty()) {
      object = &Create();
    } else {
      object = idle_.back();
      idle_.pop_back();
    }
    IPoolable& poolable = *object;
    poolable.is_in_pool_ = false;
    poolable.OnGetFromPool();
    return object;
  }

  /// Refuses what is not a handed-out object of this pool, by an exception that changes nothing.
  void ReturnToPool(IPoolable* object) final {
    if (!object) throw Exception("Cannot return null to pool");
    if (object->pool_ != this) {
      throw Exception(dynamic_cast<T*>(object) ? "Cannot return object from another pool"
                                               : "Cannot return different type to pool");
    }
    if (object->is_in_pool_) throw Exception("Cannot return object to pool repeatedly");
    object->is_in_pool_ = true;
    object->OnReturnToPool();
    // Only now: what the object does when it is given up may take others from the pool.
    idle_.push_back(static_cast<T*>(object));
  }

  /// Destroys the idle objects. Those handed out can still be returned.
  virtual void Clear() {
    const std::vector<T*> cleared = std::exchange(idle_, {});
    for (auto object = cleared.rbegin(); object != cleared.rend(); ++object) {
      static_cast<IPoolable*>(*object)->OnClearedFromPool();
    }
    std::erase_if(objects_, [](const std::unique_ptr<T>& object) { return object->IsInPool(); });
    next_id_ = 0;
  }

 private:
  T& Create() {
    objects_.push_back(generate_());
    IPoolable& poolable = *objects_.back();
    poolable.pool_ = this;
    poolable.id_in_pool_ = next_id_++;
    return *objects_.back();
  }

  Generator generate_;
  std::vector<std::unique_ptr<T>> objects_;
  std::vector<T*> idle_;
  int next_id_ = 0;
};

/// Makes its objects by default construction.
template <class T>
class ObjectPool : public Pool<T> {
 public:
  explicit ObjectPool(int initial_capacity = 0)
      : Pool<T>([] { return std::make_unique<T>(); }, initial_capacity) {}
};

/// Asks a model for replicas of itself: `std::unique_ptr<T> Replicate() const`. The model stays
/// with the pool and is never handed out.
template <class T>
class ReplicaPool : public Pool<T> {
 public:
  explicit ReplicaPool(std::shared_ptr<const T> model, int initial_capacity = 0)
      : Pool<T>([model = Checked(std::move(model))] { return model->Replicate(); },
                initial_capacity) {}

 private:
  static std::shared_ptr<const T> Checked(std::shared_ptr<const T> model) {
    if (!model) throw ArgumentException("Cannot create a pool for a null value");
    return model;
  }
};

}  // namespace Pellix::inline Collections
