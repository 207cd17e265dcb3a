#pragma once

#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "platform/system/exception.h"

namespace Pellix::inline Collections {

class IPoolable;

/// Any pool, for code that returns an object without knowing its class.
class IPool {
 public:
  virtual ~IPool() = default;
  virtual void ReturnToPool(IPoolable* object) = 0;
};

/// Base of objects that are kept in a pool.
class IPoolable {
 public:
  virtual ~IPoolable() = default;

  /// The pool that made the object, or null.
  IPool* GetPool() const { return pool_; }
  /// True while the object lies idle in its pool.
  bool IsInPool() const { return is_in_pool_; }
  /// The pool numbers its objects from 0, and starts again at 0 when it is cleared.
  int GetIdInPool() const { return id_in_pool_; }

 protected:
  IPoolable() = default;
  // Copying leaves out the pool.
  IPoolable(const IPoolable&) {}
  IPoolable& operator=(const IPoolable&) { return *this; }

  virtual void OnGetFromPool() {}
  /// Override this to release what the object holds. `IsInPool` is already true.
  virtual void OnReturnToPool() {}
  /// The pool's `Clear` is about to destroy the idle object.
  virtual void OnClearedFromPool() {}

 private:
  friend class AnyPool;

  IPool* pool_ = nullptr;
  bool is_in_pool_ = false;
  int id_in_pool_ = 0;
};

/// The part of a pool that doesn't depend on its objects' class.
class AnyPool : public IPool {
 public:
  AnyPool(const AnyPool&) = delete;
  AnyPool& operator=(const AnyPool&) = delete;

  /// How many objects lie idle.
  int GetSize() const { return static_cast<int>(idle_.size()); }
  /// How many objects are handed out.
  int GetUsedCount() const { return static_cast<int>(objects_.size()) - GetSize(); }
  /// Creates objects until `capacity` of them are idle; never destroys any.
  void SetCapacity(int capacity);

  /// Throws, and changes nothing, unless `object` is currently handed out by this pool.
  void ReturnToPool(IPoolable* object) final;

  /// Destroys the idle objects. Those handed out can still be returned.
  virtual void Clear();

 protected:
  using Generator = std::function<std::unique_ptr<IPoolable>()>;

  explicit AnyPool(Generator generate) : generate_(std::move(generate)) {}
  IPoolable* Take();

 private:
  virtual bool IsOfItsClass(const IPoolable& object) const = 0;
  IPoolable& Create();

  Generator generate_;
  std::vector<std::unique_ptr<IPoolable>> objects_;
  std::vector<IPoolable*> idle_;
  int next_id_ = 0;
};

/// Keeps objects for reuse, to save allocations. The pool owns every object that it has created,
/// handed out or not, and must outlive their users. The object returned last is reused first.
template <class T>
class Pool : public AnyPool {
 public:
  /// `generate` returns a `std::unique_ptr<T>`.
  explicit Pool(auto generate, int initial_capacity = 0) : AnyPool(std::move(generate)) {
    SetCapacity(initial_capacity);
  }

  T* GetFromPool() { return static_cast<T*>(Take()); }

 private:
  bool IsOfItsClass(const IPoolable& object) const final {
    return dynamic_cast<const T*>(&object) != nullptr;
  }
};

/// A pool of default-constructed objects.
template <class T>
class ObjectPool : public Pool<T> {
 public:
  explicit ObjectPool(int initial_capacity = 0)
      : Pool<T>([] { return std::make_unique<T>(); }, initial_capacity) {}
};

/// Creates its objects with `model->Replicate()`, which returns a `std::unique_ptr<T>`. The model
/// itself is never handed out.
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
