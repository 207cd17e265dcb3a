#pragma once

#include "entities/enable_disable_component.h"

namespace Vantor {

/// Lets a character take cover at the spot that it has claimed.
class CoverUserComponent final
    : public EnableDisableComponent<CoverUserComponent, EventId::CoverUsageEnabledOrDisabled> {
 public:
  /// With `has_personal_cover` the character is covered at any spot, not only where it can crouch.
  void Initialize(bool has_personal_cover) { has_personal_cover_ = has_personal_cover; }

  /// Whether the character has arrived at a spot that covers it.
  bool IsAtCover() const;
  /// Whether the character is at cover, may use it, and has its weapon lowered.
  bool IsInCover() const;
  /// Runs one step: sends an event if `IsInCover` has changed.
  void Update();

 private:
  void AddState(StateHash& hash) const override;
  void OnDetached(Entity& entity) override;

  bool has_personal_cover_ = false;
  bool was_in_cover_ = false;
};

}  // namespace Vantor
