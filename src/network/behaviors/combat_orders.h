#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

#include "core/vantor.h"
#include "entities/movement/combat_order_log.h"

namespace Pellix {
class Entity;
}

namespace Vantor {

class StanceSimComponent;

/// Returns the order that brings a character into the given stance.
CombatOrder GetOrderFor(const StanceSimComponent& stance);

/// A queue of received orders for a character's weapon and stance. An order waits until the
/// character can carry it out in this simulation, for instance until the weapon is ready.
class CombatOrders {
 public:
  /// The maximum number of waiting attacks, and also of waiting releases of the trigger. Further
  /// ones are dropped.
  static constexpr size_t MAX_WAITING = 8;
  /// The maximum number of seconds that an attack waits. Then it is dropped.
  static constexpr float ATTACK_LIFETIME = 2;
  /// The maximum number of seconds that a release of the trigger waits for the weapon to fire as
  /// many shots as the sender's, or to charge as much. If the weapon has already fired more shots,
  /// don't undo them: a modified device could abuse that.
  static constexpr float RELEASE_PATIENCE = 0.2F;

  void Add(CombatOrder order, uint32_t count = 1);
  /// Adds a release of the trigger. `yield`: how many shots the sender's weapon has fired since the
  /// trigger was pressed. For a weapon that charges up, its charge in percent.
  void AddRelease(uint32_t yield);
  void Clear() { waiting_.clear(); }
  /// Carries out the orders that are possible now. `dt`: the duration of the step in seconds.
  /// Returns false if an attack has waited too long and was dropped.
  bool Execute(Entity& character, float dt);

 private:
  struct Waiting {
    CombatOrder Order;
    /// Only for releases of the trigger: the parameter of `AddRelease`.
    int Yield = 0;
    float Age = 0;
  };

  /// Returns how often `order` occurs among the first `end` waiting orders.
  size_t Count(CombatOrder order, size_t end) const;
  /// Whether the order at `index` must wait. Even if not, the weapon may still refuse an attack.
  bool HasToWait(const Entity& character, size_t index) const;

  std::vector<Waiting> waiting_;
};

}  // namespace Vantor
