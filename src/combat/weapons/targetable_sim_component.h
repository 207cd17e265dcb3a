#pragma once

#include <array>
#include <cstddef>
#include <optional>

#include "entities/component_base.h"
#include "entities/state_hash.h"
#include "platform/math/vector.h"

namespace Vantor {

/// Stores whether an entity can be targeted, and its recent positions. Entities without this
/// component count as targetable.
class TargetableSimComponent final : public CustomComponent<TargetableSimComponent> {
 public:
  /// The number of simulation steps for which positions are recorded. Lag compensation can't go
  /// back farther.
  static constexpr size_t TRAIL_STEPS = 10;

  bool IsTargetable() const { return is_targetable_; }
  void SetTargetable(bool is_targetable) { is_targetable_ = is_targetable; }

  /// Records the entity's position. Call this once in each step.
  void NotePlace(const Vector3& place);
  void ForgetPlaces() { count_ = 0; }
  /// The point of the recorded path that is nearest to `point`; empty if nothing was recorded.
  std::optional<Vector3> FindPlaceNear(const Vector3& point) const;

 private:
  void AddState(StateHash& hash) const override { hash.Add(is_targetable_); }
  void OnDetached(Entity&) override { is_targetable_ = true, count_ = 0; }

  bool is_targetable_ = true;
  /// The newest position comes first.
  std::array<Vector3, TRAIL_STEPS + 1> places_;
  size_t count_ = 0;
};

}  // namespace Vantor
