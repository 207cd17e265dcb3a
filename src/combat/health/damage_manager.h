#pragma once

#include <span>
#include <string_view>

#include "entities/entity.h"
#include "game/payloads/combat_payloads.h"

namespace Pellix {
class SimRand;
}

namespace Vantor {

/// All about a blow but its strength and its victim.
struct DamageCause {
  /// May be destroyed, or empty: then no buffs of an attacker apply.
  InstanceId Source = {};
  HealthModifierType Type = HealthModifierType::Default;
  /// A share that is added to the damage: 0.5 makes it one and a half.
  float CriticalModifier = 0;
  bool IsHeadshot = false;
  std::span<const std::string_view> Tags = {};
  /// For buffs that apply at random; without it they always do, and don't notify their scripts.
  SimRand* Rng = nullptr;
  /// The projectile that has hit its single victim, if any.
  Entity* Projectile = nullptr;
};

/// The one way by which blows reach health; only scripts can also take it off as it is. It serves
/// whichever simulation is current.
///
/// A rating says in thousandths how many blows a base health takes: 2000 is half of it a blow.
class DamageManager {
 public:
  static constexpr int RATING_PRECISION = 1000;

  /// The content must be loaded.
  DamageManager();

  int CalculateBaseDamage(int damage_rating) const;
  /// Includes the effect of both parties' buffs on the rating. The target may be null.
  int CalculateBaseDamage(int damage_rating, const Entity* target, const DamageCause& cause) const;

  // Both return the damage dealt and send `EntityDamaged`, also if it is 0. The target needs a
  // health component. Observers of the event may destroy both parties.
  static int DamageEntity(int damage, Entity& target, const DamageCause& cause);
  int DamageCharacterUsingRating(int damage_rating, Entity& target,
                                 const DamageCause& cause) const {
    return DamageEntity(CalculateBaseDamage(damage_rating, &target, cause), target, cause);
  }

 private:
  int base_health_;
};

}  // namespace Vantor
