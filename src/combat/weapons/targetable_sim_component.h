#pragma once

#include <array>
#include <cstddef>
#include <optional>

#include "entities/component_base.h"
#include "entities/state_hash.h"
#include "platform/math/vector.h"

namespace Vantor {

/// How others may aim at an entity. One without it can always be aimed at.
class TargetableSimComponent final : public CustomComponent<TargetableSimComponent> {
 public:
  /// How many steps ago a shooter may have seen his target: 0.3 s for the round trip, and 0.1 s at
  /// each end, since the server has only ten frames a second.
  static constexpr size_t TRAIL_STEPS = 10;

  bool IsTargetable() const { return is_targetable_; }
  void SetTargetable(bool is_targetable) { is_targetable_ = is_targetable; }

  /// Once a step: where the entity is now.
  void NotePlace(const Vector3& place);
  void ForgetPlaces() { count_ = 0; }
  /// The point of the recorded path that is nearest to `point`, if any.
  std::optional<Vector3> FindPlaceNear(const Vector3& point) const;

 private:
  void AddState(StateHash& hash) const override { hash.Add(is_targetable_); }
  void OnDetached(Entity&) override { is_targetable_ = true, count_ = 0; }

  bool is_targetable_ = true;
  /// The present one first.
  std::array<Vector3, TRAIL_STEPS + 1> places_;
  size_t count_ = 0;
};

}  // namespace Vantor
