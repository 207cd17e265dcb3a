#pragma once

#include <cstdint>
#include <optional>

#include "platform/scenes/component.h"
#include "platform/shapes/solid.h"

namespace Pellix::inline Platform {

class ColliderSet;
class Transform;

/// A shape that `Shapes` finds while the component is enabled and its object active. Sizes and
/// positions are set in the object's space. Solids with a zero or negative extent, triangles and
/// polygons without an area, and any of these with infinite or NaN values are never found.
class Collider : public Component {
 public:
  /// Higher for newer colliders; results at the same distance are sorted by it. Renewed when the
  /// object gets a new parent, so that pooled objects are ordered by their last reuse.
  uint64_t GetNumber() const { return number_; }

  /// Where a ray enters the shape as it was at the last `Shapes` query for its kind, which updates
  /// it. `direction` has unit length.
  virtual std::optional<Impact> Cast(const Vector3& origin, const Vector3& direction) const = 0;

 protected:
  Collider() = default;
  /// The copy has its own number, and belongs to no set yet.
  Collider(const Collider& other) : Component(other) {}

  /// Every change of the shape must call this.
  void MarkChanged();

 private:
  friend class ColliderSet;

  /// The set of all enabled colliders of this kind.
  virtual ColliderSet& GetSet() const = 0;
  /// Updates the shape to `transform`. Returns its bounds in the world, or none if it is empty.
  virtual std::optional<Bounds> Place(const Transform& transform) = 0;

  void OnWake() final { FollowObject(); }
  void OnEnable() final;
  void OnDisable() final;
  void OnObjectChanged() noexcept final { MarkChanged(); }
  void OnParentChanged(Keep) noexcept final { number_ = ++last_number; }

  static inline uint64_t last_number = 0;

  uint64_t number_ = ++last_number;
  /// Null while the collider is disabled or its object inactive.
  ColliderSet* set_ = nullptr;
  int place_in_set_ = 0;
};

}  // namespace Pellix::inline Platform
