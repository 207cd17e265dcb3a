#include "network/behaviors/combat_orders.h"

#include <algorithm>
#include <utility>

#include "combat/weapons/weapon_sim_component.h"
#include "entities/movement/stance_sim_component.h"

namespace Vantor {

static bool IsStance(CombatOrder order) { return order < CombatOrder::Attack; }

CombatOrder GetOrderFor(const StanceSimComponent& stance) {
  if (stance.IsIdle()) return CombatOrder::Idle;
  return stance.IsDeflecting() ? CombatOrder::Deflect : CombatOrder::Ready;
}

uint32_t CombatOrders::Count(CombatOrder order, size_t end) const {
  return static_cast<uint32_t>(
      std::count_if(waiting_.begin(), waiting_.begin() + static_cast<ptrdiff_t>(end),
                    [order](const Waiting& waiting) { return waiting.Order == order; }));
}

void CombatOrders::Add(CombatOrder order, uint32_t count) {
  if (IsStance(order)) {
    // A stance that has not been possible so far is out of date.
    std::erase_if(waiting_, [](const Waiting& old) { return IsStance(old.Order); });
  } else {
    count = std::min(count, MAX_WAITING - Count(order, waiting_.size()));
  }
  waiting_.insert(waiting_.end(), count, {order});
}

void CombatOrders::Execute(Entity& character, float dt) {
  const EntityHandle handle(&character);
  std::erase_if(waiting_, [dt](Waiting& order) {
    order.Age += dt;
    return order.Order == CombatOrder::Attack && order.Age > ATTACK_LIFETIME;
  });
  bool has_attacked = false;
  for (size_t i = 0; i < waiting_.size();) {
    auto* stance = handle.Find<StanceSimComponent>();
    auto* weapon = handle.Find<WeaponSimComponent>();
    if (!stance || !weapon) return;
    const CombatOrder order = waiting_[i].Order;
    const bool has_to_wait = order == CombatOrder::Attack
                                 ? has_attacked || Count(CombatOrder::Attack, i) > 0
                             : order == CombatOrder::Release ? Count(CombatOrder::Attack, i) > 0
                                                             : !stance->IsEnabled();
    if (has_to_wait || (order == CombatOrder::Attack && !weapon->OnTriggerWeapon())) {
      i++;
      continue;
    }
    waiting_.erase(waiting_.begin() + static_cast<ptrdiff_t>(i));
    has_attacked |= order == CombatOrder::Attack;
    if (order == CombatOrder::Release) weapon->OnWeaponReleased();
    if (order == CombatOrder::Ready) stance->CommandSwitchToReady();
    if (order != CombatOrder::Idle && order != CombatOrder::Deflect) continue;
    const auto end = waiting_.begin() + static_cast<ptrdiff_t>(i);
    const auto kept = std::remove_if(waiting_.begin(), end, [](const Waiting& earlier) {
      return earlier.Order == CombatOrder::Attack;
    });
    i -= static_cast<size_t>(end - kept);
    waiting_.erase(kept, end);
    if (order == CombatOrder::Idle) {
      stance->CommandSwitchToIdle();
    } else {
      stance->CommandSwitchToDeflect();
    }
  }
}

std::span<const CombatOrderWatch::Change> CombatOrderWatch::Look(const Entity& character) {
  changes_.clear();
  const auto* stance = character.Get<StanceSimComponent>();
  const auto* weapon = character.Get<WeaponSimComponent>();
  if (!stance || !weapon) return changes_;
  const auto look = [this](CombatOrder order, int version) {
    const int old = std::exchange(versions_[static_cast<size_t>(order)], version);
    if (version == old) return;
    changes_.push_back(
        {order, static_cast<uint32_t>(version), static_cast<uint32_t>(version - old)});
  };
  const auto look_at_stance = [&] {
    look(CombatOrder::Idle, stance->GetTransitionToIdleVersion());
    look(CombatOrder::Deflect, stance->GetTransitionToDeflectVersion());
    look(CombatOrder::Ready, stance->GetTransitionToReadyVersion());
    std::stable_partition(changes_.begin(), changes_.end(), [&](const Change& change) {
      return !IsStance(change.Order) || change.Order != GetOrderFor(*stance);
    });
  };
  const auto look_at_weapon = [&] {
    const auto look_at_attack = [&] {
      look(CombatOrder::Attack, weapon->GetQueuedAttackVersion());
    };
    if (!weapon->IsTriggerHeld()) look_at_attack();
    look(CombatOrder::Release, weapon->GetReleasedAttackVersion());
    look_at_attack();
  };
  // A press raises the weapon; whoever takes it down has pressed before.
  if (stance->IsIdle() || stance->IsDeflecting()) {
    look_at_weapon();
    look_at_stance();
  } else {
    look_at_stance();
    look_at_weapon();
  }
  return changes_;
}

}  // namespace Vantor
