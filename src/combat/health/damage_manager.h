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
  /// May be gone, or empty: then no buffs of an attacker count.
  InstanceId Source = {};
  HealthModifierType Type = HealthModifierType::Default;
  /// The part of the damage that comes on top: 0.5 makes it one and a half.
  float CriticalModifier = 0;
  bool IsHeadshot = false;
  std::span<const std::string_view> Tags = {};
  /// For buffs that work by chance; without one they always do, and tell their scripts nothing.
  SimRand* Rng = nullptr;
  /// The one that has hit its single victim, if any.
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
  /// With what the buffs of both make of the rating. The target may be null.
  int CalculateBaseDamage(int damage_rating, const Entity* target, const DamageCause& cause) const;

  // Both return what was dealt and send `EntityDamaged`, also for nothing. The target needs health.
  // Whoever hears of it may take both parties apart.
  static int DamageEntity(int damage, Entity& target, const DamageCause& cause);
  int DamageCharacterUsingRating(int damage_rating, Entity& target,
                                 const DamageCause& cause) const {
    return DamageEntity(CalculateBaseDamage(damage_rating, &target, cause), target, cause);
  }

 private:
  int base_health_;
};

}  // namespace Vantor
