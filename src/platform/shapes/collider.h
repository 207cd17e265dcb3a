#pragma once

#include <cstdint>
#include <optional>

#include "platform/scenes/component.h"
#include "platform/shapes/solid.h"

namespace Pellix::inline Platform {

class ColliderSet;
class Transform;

/// A shape that `Shapes` finds while the component is enabled and its object active. All values are
/// in the object's space. Shapes without extent, with negative ones or with values that are no
/// finite numbers are never found.
class Collider : public Component {
 public:
  /// Grows from collider to collider and settles the order of results. A new one comes with a new
  /// parent of the object, so that pooled objects count from when they were last put to use.
  uint64_t GetNumber() const { return number_; }

  /// Where a ray enters the shape; `direction` has unit length. For `Shapes`, which sees to it that
  /// the shape is where its object is.
  virtual std::optional<Impact> Cast(const Vector3& origin, const Vector3& direction) const = 0;

 protected:
  Collider() = default;
  /// The copy is a new collider, which has yet to be placed.
  Collider(const Collider& other) : Component(other) {}

  /// Every change of the shape must call this.
  void MarkChanged();

 private:
  friend class ColliderSet;

  /// Has all colliders of this kind that can be found.
  virtual ColliderSet& GetSet() const = 0;
  /// Takes over where the object is now. Returns the bounds of the shape, or none if it is empty.
  virtual std::optional<Bounds> Place(const Transform& transform) = 0;

  void OnWake() final { FollowObject(); }
  void OnEnable() final;
  void OnDisable() final;
  void OnObjectChanged() noexcept final { MarkChanged(); }
  void OnParentChanged(Keep) noexcept final { number_ = ++last_number; }

  static inline uint64_t last_number = 0;

  uint64_t number_ = ++last_number;
  /// Null while the collider cannot be found.
  ColliderSet* set_ = nullptr;
  int place_in_set_ = 0;
};

}  // namespace Pellix::inline Platform
