#pragma once

#include "entities/component_base.h"

namespace Vantor {

/// The weapon in the hands of an entity.
class WeaponSimComponent final : public CustomComponent<WeaponSimComponent> {
 public:
  bool IsAttacking() const { return is_attacking_; }
  void StartAttack() { is_attacking_ = true; }
  void CancelWeapon() { is_attacking_ = false; }

 private:
  void OnDetached(Entity&) override { is_attacking_ = false; }

  bool is_attacking_ = false;
};

}  // namespace Vantor
