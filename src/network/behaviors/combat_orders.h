#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <vector>

#include "core/vantor.h"

namespace Pellix {
class Entity;
}

namespace Vantor {

class StanceSimComponent;

/// What a player does with his hero's stance and weapon.
enum class CombatOrder : uint8_t { Idle, Deflect, Ready, Attack, Release };

/// The one that leads to the present stance.
CombatOrder GetOrderFor(const StanceSimComponent& stance);

/// Orders that have worked at a peer, in their order. Here the weapon may not be free yet: then a
/// press waits, and its release with it.
class CombatOrders {
 public:
  /// Of attacks, and of releases. What comes beyond is dropped.
  static constexpr uint32_t MAX_WAITING = 8;
  /// Seconds.
  static constexpr float ATTACK_LIFETIME = 2;

  void Add(CombatOrder order, uint32_t count = 1);
  void Clear() { waiting_.clear(); }
  /// One step, in seconds.
  void Execute(Entity& character, float dt);

 private:
  struct Waiting {
    CombatOrder Order;
    float Age = 0;
  };

  /// Of the first so many.
  uint32_t Count(CombatOrder order, size_t end) const;

  std::vector<Waiting> waiting_;
};

/// Notices the orders that have worked in this simulation, by the counters of the components.
class CombatOrderWatch {
 public:
  struct Change {
    CombatOrder Order;
    /// The counter.
    uint32_t Version;
    uint32_t Count;
  };

  /// What is new since the last look. Of several, those come last that fit the present state. Good
  /// until the next call.
  std::span<const Change> Look(const Entity& character);

 private:
  std::array<int, 5> versions_{};  // By `CombatOrder`.
  std::vector<Change> changes_;
};

}  // namespace Vantor
