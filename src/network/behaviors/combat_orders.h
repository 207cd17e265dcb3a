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

/// The one that leads to the present stance.
CombatOrder GetOrderFor(const StanceSimComponent& stance);

/// Orders that have worked at a peer, in their order. Here the hero may still be on his way, or his
/// weapon not free yet: then a press waits, and its release with it.
class CombatOrders {
 public:
  /// Limit for attacks, and for releases. Further ones are dropped.
  static constexpr size_t MAX_WAITING = 8;
  /// Seconds.
  static constexpr float ATTACK_LIFETIME = 2;
  /// How long a release waits until its press has fired or charged as much here as at the peer, in
  /// seconds. That can be late by the jitter of the connection. If the release itself is late, the
  /// weapon may fire once more here, and is hotter until it has cooled. That is not corrected,
  /// since a modified device could always ask for it.
  static constexpr float RELEASE_PATIENCE = 0.2F;

  void Add(CombatOrder order, uint32_t count = 1);
  /// `yield`: see `WeaponSimComponent::GetPressYield`.
  void AddRelease(uint32_t yield);
  void Clear() { waiting_.clear(); }
  /// One step, in seconds. False if an attack is dropped that has not been possible in time.
  bool Execute(Entity& character, float dt);

 private:
  struct Waiting {
    CombatOrder Order;
    /// Only for a release.
    int Yield = 0;
    float Age = 0;
  };

  /// Counts only the first `end` orders.
  size_t Count(CombatOrder order, size_t end) const;
  /// Whether the order at `index` can't be carried out yet.
  bool HasToWait(const Entity& character, size_t index) const;

  std::vector<Waiting> waiting_;
};

}  // namespace Vantor
