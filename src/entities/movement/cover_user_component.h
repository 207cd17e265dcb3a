#pragma once

#include "entities/enable_disable_component.h"

namespace Vantor {

/// Lets a character hide at the spot that it holds.
class CoverUserComponent final
    : public EnableDisableComponent<CoverUserComponent, EventId::CoverUsageEnabledOrDisabled> {
 public:
  /// With cover of its own the character is safe at any spot, and not only where it can crouch.
  void Initialize(bool has_personal_cover) { has_personal_cover_ = has_personal_cover; }

  /// Whether the character has arrived at a spot that covers it.
  bool IsAtCover() const;
  /// Whether it also keeps its head down.
  bool IsInCover() const;
  /// Tells others when one of these has changed; once each step.
  void Update();

 private:
  void AddState(StateHash& hash) const override;
  void OnDetached(Entity& entity) override;

  bool has_personal_cover_ = false;
  bool was_in_cover_ = false;
};

}  // namespace Vantor
