#pragma once

#include <cassert>
#include <utility>
#include <vector>

namespace Pellix::inline Collections {

class OwnedBase;

/// Destroys the objects of its `Owned` fields in reverse order of creation, since newer objects may
/// use older ones. Declare it before the fields.
class Owner {
 public:
  Owner() = default;
  Owner(const Owner&) = delete;
  Owner& operator=(const Owner&) = delete;

  /// Call this before the fields' destructors run, since those ignore the order of creation.
  void Clear();

 private:
  friend class OwnedBase;

  std::vector<OwnedBase*> filled_;
};

class OwnedBase {
 public:
  explicit OwnedBase(Owner& owner) : owner_(owner) {}
  OwnedBase(const OwnedBase&) = delete;
  OwnedBase& operator=(const OwnedBase&) = delete;
  ~OwnedBase() { Reset(); }

  /// The field reads as null while its object is being destroyed.
  void Reset();
  explicit operator bool() const { return object_ != nullptr; }

 protected:
  void Take(void* object, void (*destroy)(void*));

  void* object_ = nullptr;

 private:
  Owner& owner_;
  void (*destroy_)(void*) = nullptr;
};

/// A field of a service locator. Owns like `std::unique_ptr`, but only the code that fills it needs
/// the complete class.
template <class T>
class Owned : public OwnedBase {
 public:
  using OwnedBase::OwnedBase;

  /// Destroys the old object before the new one is created. `U`: the new object's class, which may
  /// be derived from `T`.
  template <class U = T, class... Arguments>
  U& Create(Arguments&&... arguments) {
    Reset();
    U* made = new U(std::forward<Arguments>(arguments)...);
    Take(static_cast<T*>(made),
         [](void* object) { delete static_cast<U*>(static_cast<T*>(object)); });
    return *made;
  }

  T* Get() const { return static_cast<T*>(object_); }
  T* operator->() const {
    assert(object_ && "this manager has not been made yet, or is gone");
    return Get();
  }
  T& operator*() const { return *operator->(); }
};

}  // namespace Pellix::inline Collections
