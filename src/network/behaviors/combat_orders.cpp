/*
 * Queues received weapon and stance orders in order of arrival and carries them out once the
 * character can follow them. `Execute` ages the orders, drops expired attacks, then walks the
 * queue from the front and asks `HasToWait` about each one. An order that must wait keeps its
 * place while later ones are still tried, so `HasToWait` counts what stands before an index to
 * keep dependent orders in sequence.
 */
#include "network/behaviors/combat_orders.h"

#include <algorithm>

#include "combat/player_orders.h"
#include "combat/weapons/weapon_sim_component.h"
#include "entities/movement/stance_sim_component.h"

namespace Vantor {

static bool IsStance(CombatOrder order) { return order < CombatOrder::Attack; }

CombatOrder GetOrderFor(const StanceSimComponent& stance) {
  if (stance.IsIdle()) return CombatOrder::Idle;
  return stance.IsDeflecting() ? CombatOrder::Deflect : CombatOrder::Ready;
}

size_t CombatOrders::Count(CombatOrder order, size_t end) const {
  return static_cast<size_t>(
      std::count_if(waiting_.begin(), waiting_.begin() + static_cast<ptrdiff_t>(end),
                    [order](const Waiting& waiting) { return waiting.Order == order; }));
}

void CombatOrders::Add(CombatOrder order, uint32_t count) {
  if (IsStance(order)) {
    // A new order for the stance replaces earlier stance orders that are still waiting.
    std::erase_if(waiting_, [](const Waiting& old) { return IsStance(old.Order); });
    count = 1;
  }
  // This can't underflow, since neither `Add` nor `AddRelease` lets one kind of order exceed
  // `MAX_WAITING`. With 6 attacks waiting and a `count` of 5, the room is 2 and three attacks are
  // dropped.
  const size_t room = MAX_WAITING - Count(order, waiting_.size());
  waiting_.insert(waiting_.end(), std::min<size_t>(count, room), {order});
}

void CombatOrders::AddRelease(uint32_t yield) {
  if (Count(CombatOrder::Release, waiting_.size()) == MAX_WAITING) return;
  // Without the cap, a huge `yield` would turn negative as an `int`, and `Execute` would take it
  // for too little charge.
  waiting_.push_back({CombatOrder::Release, static_cast<int>(std::min(yield, 1000U))});
}

bool CombatOrders::HasToWait(const Entity& character, size_t index) const {
  const Waiting& order = waiting_[index];
  const bool has_press_before = Count(CombatOrder::Attack, index) > 0;
  const bool has_release_before = Count(CombatOrder::Release, index) > 0;
  switch (order.Order) {
    case CombatOrder::Attack:
      return has_press_before || has_release_before ||
             !PlayerOrders::IsAllowed(character, HeroOrder::Fire);
    // With a yield of 3 and only 2 shots fired here, the release waits. From an age of 0.2 seconds
    // on it goes ahead regardless, though still not before an earlier press.
    case CombatOrder::Release:
      return has_press_before ||
             (order.Age < RELEASE_PATIENCE &&
              character.Get<WeaponSimComponent>()->GetPressYield() < order.Yield);
    case CombatOrder::Ready:
      return !PlayerOrders::IsAllowed(character, HeroOrder::TakeCover) ||
             !PlayerOrders::IsAllowed(character, HeroOrder::Fire);
    default:
      // `Idle` and `Deflect` cancel earlier attacks that are still waiting. If there are none, they
      // wait for an earlier release of the trigger, so that the weapon's last shot isn't lost.
      return !PlayerOrders::IsAllowed(character, HeroOrder::TakeCover) ||
             (has_release_before && !has_press_before);
  }
}

bool CombatOrders::Execute(Entity& character, float dt) {
  const EntityHandle handle(&character);
  const size_t dropped = std::erase_if(waiting_, [dt](Waiting& order) {
    order.Age += dt;
    return order.Order == CombatOrder::Attack && order.Age > ATTACK_LIFETIME;
  });
  bool has_attacked = false;
  for (size_t i = 0; i < waiting_.size();) {
    auto* stance = handle.Find<StanceSimComponent>();
    auto* weapon = handle.Find<WeaponSimComponent>();
    if (!stance || !weapon) break;
    const CombatOrder order = waiting_[i].Order;
    const bool is_attack = order == CombatOrder::Attack;
    // `OnTriggerWeapon` comes last because calling it may start the attack: it is reached only if
    // nothing else holds the order back, and at most one attack succeeds per call.
    if (HasToWait(character, i) || (is_attack && (has_attacked || !weapon->OnTriggerWeapon()))) {
      i++;
      continue;
    }
    const int yield = waiting_[i].Yield;
    waiting_.erase(waiting_.begin() + static_cast<ptrdiff_t>(i));
    has_attacked |= is_attack;
    if (order == CombatOrder::Release) {
      // The player's own weapon has not fired: it was charged too little, or the hero swapped out.
      const int least = std::max(static_cast<int>(weapon->GetInfo().MinChargePct * 100), 1);
      if (weapon->IsChargingUp() && yield < least) weapon->CancelWeapon();
      // Observers of the cancellation may have destroyed the weapon.
      weapon = handle.Find<WeaponSimComponent>();
      if (weapon) weapon->OnWeaponReleased();
    }
    if (order == CombatOrder::Ready) stance->CommandSwitchToReady();
    if (order != CombatOrder::Idle && order != CombatOrder::Deflect) continue;
    const auto end = waiting_.begin() + static_cast<ptrdiff_t>(i);
    const auto kept = std::remove_if(waiting_.begin(), end, [](const Waiting& earlier) {
      return earlier.Order == CombatOrder::Attack;
    });
    // With attack, attack, idle waiting, the idle order runs at index 2 and both attacks go, so
    // `i` falls back to 0, where the next order now stands. The subtraction must precede `erase`,
    // which invalidates `kept` and `end`.
    i -= static_cast<size_t>(end - kept);
    waiting_.erase(kept, end);
    if (order == CombatOrder::Idle) {
      stance->CommandSwitchToIdle();
    } else {
      stance->CommandSwitchToDeflect();
    }
  }
  return dropped == 0;
}

}  // namespace Vantor
