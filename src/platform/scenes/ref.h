#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <vector>

#include "platform/scenes/object.h"
#include "platform/system/exception.h"

namespace Pellix::inline Platform {

/// A call through a `Ref` whose target is missing or destroyed.
class DeadObjectException : public Exception {
 public:
  DeadObjectException() : Exception("The object is missing or has been destroyed") {}
};

/// Base of objects that may be destroyed while others still point at them. Such pointers are
/// `Ref`s, which then read as null.
class EngineObject : public Object {
 public:
  EngineObject();
  /// A copy has an identity of its own.
  EngineObject(const EngineObject&) : EngineObject() {}
  EngineObject& operator=(const EngineObject&) { return *this; }
  ~EngineObject() override;

  /// Destroys the object now; its owner frees the memory once none of its functions can be running.
  virtual void Destroy() { EndLife(); }

 protected:
  /// From here on every `Ref` to this object reads as null, though its memory may live on.
  void EndLife();

 private:
  template <class>
  friend class Ref;

  // An object exists while `generations_[slot_]` equals its `generation_`. Slot 0 is for null.
  static inline std::vector<uint32_t> generations_ = {0};

  uint32_t slot_;
  uint32_t generation_;
};

/// A pointer to an `EngineObject` that reads as null once the object is destroyed.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* target) {
    if (!target) return;
    target_ = target;
    slot_ = target->EngineObject::slot_;
    generation_ = target->EngineObject::generation_;
  }
  template <class U>
  requires std::convertible_to<U*, T*> Ref(const Ref<U>& other)
      : target_(other.target_), slot_(other.slot_), generation_(other.generation_) {}

  /// Null if there is no target, or if it is destroyed.
  T* Get() const {
    return target_ && EngineObject::generations_[slot_] == generation_ ? target_ : nullptr;
  }
  T* operator->() const {
    T* target = Get();
    if (!target) throw DeadObjectException();
    return target;
  }
  T& operator*() const { return *operator->(); }
  explicit operator bool() const { return Get() != nullptr; }
  /// False only if this was never set or has been cleared: a destroyed target still counts.
  bool IsSet() const { return target_ != nullptr; }

  /// Whether both have the same target, even if that is destroyed.
  friend bool operator==(const Ref& a, const Ref& b) {
    return a.slot_ == b.slot_ && a.generation_ == b.generation_;
  }
  friend bool operator==(const Ref& a, std::nullptr_t) { return !a; }

 private:
  template <class>
  friend class Ref;

  T* target_ = nullptr;
  uint32_t slot_ = 0;
  uint32_t generation_ = 0;
};

/// The same object as a `Ref<T>`; null if it is not a `T`.
template <class T, class U>
Ref<T> As(const Ref<U>& ref) {
  return dynamic_cast<T*>(ref.Get());
}

/// Nothing happens when the target is missing or already destroyed.
inline void Destroy(const Ref<EngineObject>& target) {
  if (EngineObject* object = target.Get()) object->Destroy();
}

/// An object outside the scene that a `Ref` can point at.
class DataObject : public EngineObject {};

}  // namespace Pellix::inline Platform
