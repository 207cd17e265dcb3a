#pragma once

#include <cstdint>
#include <limits>

#include "entities/system.h"
#include "game/event_observers.h"

namespace Vantor {

/// Measures how long an AI character has been in combat, and the time since it was last hit or
/// swapped in. Times are milliseconds.
class AIAggroComponent final : public CustomComponent<AIAggroComponent> {
 public:
  static constexpr uint32_t NEVER = std::numeric_limits<uint32_t>::max();

  /// Whether the character is in combat. `Update` sets this to true.
  bool IsInCombat() const { return is_in_combat_; }
  /// Leaving combat resets the time in combat.
  void SetIsInCombat(bool is_in_combat);
  void Update(uint32_t dt);

  uint32_t TimeSinceSwappedIn = NEVER;
  /// The time since the character last took damage, from any source.
  uint32_t TimeSinceLastAttackerHit = NEVER;
  uint32_t TimeInCombat = 0;

 private:
  void AddState(StateHash& hash) const override;
  void OnDetached(Entity& entity) override;

  bool is_in_combat_ = false;
};

class AggroSystem final : public SimSystem {
 public:
  AggroSystem() : SimSystem(SystemId::Aggro) {}

 private:
  void OnSystemRegistered() override;
  void OnSystemUnregistered() override { events_.Clear(); }
  void OnSystemSimTime(uint32_t dt, Entity& entity) override;

  EventObservers events_;
};

}  // namespace Vantor
