#pragma once

#include "entities/component_base.h"

namespace Vantor {

/// The special ability of an entity.
class AbilitySimComponent final : public CustomComponent<AbilitySimComponent> {
 public:
  /// Whether it is being used.
  bool IsActive() const { return is_active_; }
  void SetActive(bool is_active) { is_active_ = is_active; }

 private:
  void OnDetached(Entity&) override { is_active_ = false; }

  bool is_active_ = false;
};

}  // namespace Vantor
