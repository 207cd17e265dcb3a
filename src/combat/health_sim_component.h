/*
 * Holds one health number per entity, where zero or less means dead; detaching resets it to 0, so
 * a detached component reads as dead.
 */
#pragma once

#include "entities/component_base.h"
#include "entities/state_hash.h"

namespace Vantor {

/// How much an entity can still take.
class HealthSimComponent : public CustomComponent<HealthSimComponent> {
 public:
  int GetCurrentHealth() const { return current_health_; }
  // Stores the value as it is, without limits or an event.
  void SetCurrentHealth(int health) { current_health_ = health; }
  bool IsDead() const { return current_health_ <= 0; }

 private:
  void AddState(StateHash& hash) const override { hash.Add(current_health_); }
  void OnDetached(Entity&) override { current_health_ = 0; }

  int current_health_ = 0;
};

}  // namespace Vantor
