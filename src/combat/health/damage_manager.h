#pragma once

#include <span>
#include <string_view>

#include "entities/entity.h"
#include "game/payloads/combat_payloads.h"

namespace Pellix {
class SimRand;
}

namespace Vantor {

/// The properties of damage, except for its amount and its target.
struct DamageCause {
  /// The attacker. If it is empty or was destroyed, only the target's buffs are applied.
  InstanceId Source = {};
  HealthModifierType Type = HealthModifierType::Default;
  /// The part by which the damage is increased: 0.5 means 50 % more.
  float CriticalModifier = 0;
  bool IsHeadshot = false;
  std::span<const std::string_view> Tags = {};
  /// The random generator for buffs that only affect some hits. If it is null, the buffs' chances
  /// are ignored, and their scripts aren't notified of the hit.
  SimRand* Rng = nullptr;
  /// The projectile that has hit the target; null for area damage and for damage without a
  /// projectile.
  Entity* Projectile = nullptr;
};

/// Deals the damage of attacks and buffs in the current simulation.
///
/// The higher a damage rating above 0, the lower the damage. A rating of 1000 means as much damage
/// as the game constant `BASE_HEALTH`, 2000 means half of it, and 3000 a third.
class DamageManager {
 public:
  static constexpr int RATING_PRECISION = 1000;

  /// The game's content must be loaded before.
  DamageManager();

  int CalculateBaseDamage(int damage_rating) const;
  /// Applies the buffs of attacker and target to the damage rating, and converts it into damage.
  /// The target may be null.
  int CalculateBaseDamage(int damage_rating, const Entity* target, const DamageCause& cause) const;

  // The following functions deal damage, and return its amount. They send the event `EntityDamaged`
  // even if the damage is 0. The target must have a health component. Observers of the event may
  // destroy attacker and target.
  static int DamageEntity(int damage, Entity& target, const DamageCause& cause);
  int DamageCharacterUsingRating(int damage_rating, Entity& target,
                                 const DamageCause& cause) const {
    return DamageEntity(CalculateBaseDamage(damage_rating, &target, cause), target, cause);
  }

 private:
  int base_health_;
};

}  // namespace Vantor
