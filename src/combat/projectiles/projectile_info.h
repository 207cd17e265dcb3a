#pragma once

#include <span>
#include <string>
#include <string_view>

#include "content/schema/combat_words.h"
#include "core/vantor.h"
#include "entities/instance_id.h"

namespace Pellix {
class Entity;
class SimRand;
}

namespace Vantor {

/// A row of the sheet `Projectiles`, shared by all projectiles of this row. Its strings are valid
/// as long as the content is loaded. If there is no such row, range and damage are 0.
struct ProjectileInfo {
  explicit ProjectileInfo(std::string_view projectile_id);

  /// Whether a projectile follows `target` when the target moves. `target` is null for a shot at a
  /// fixed point.
  bool Follows(const Entity* target) const;

  // These functions evaluate the projectile's damage formulas. Environmental damage is damage to
  // pieces of destructible objects. `charge_pct` is from 0 to 1.
  int ComputeStandardDamageRating(InstanceId source, InstanceId target, float charge_pct) const;
  int ComputeEnvironmentalMinDamage(InstanceId source, InstanceId target, float charge_pct) const;
  int ComputeEnvironmentalMaxDamage(InstanceId source, InstanceId target, float charge_pct) const;
  /// Returns a random environmental damage from the minimum to the maximum, including both. Always
  /// uses one random number.
  int RollEnvironmentalDamage(SimRand& rng, InstanceId source, InstanceId target,
                              float charge_pct) const;

  std::string ProjectileId;

  // Movement, in units and seconds. If the speed is 0, the projectile arrives immediately.
  float ProjectileSpeed = 0;
  ProjectileMovementType MovementType = {};
  float ArcHeight = 0;
  /// The projectile's length. The flight starts up to this far in front of the muzzle.
  float ProjectileLength = 0;
  /// The range of a shot without a target.
  float NoHitDistance = 0;
  bool SeekTarget = false;
  bool IsToGround = false;
  /// The time between the projectile's arrival and its damage, if the target doesn't move.
  float HitDelay = 0;

  // What the damage hits (a single target or an area), and where it is dealt.
  ProjectileDamageType DamageType = {};
  ProjectileDamageLocation DamageLocation = {};
  std::string_view AoeVolumeId;
  // The increase in damage at full charge and for headshots: 0.5 means 50 % more.
  float ChargeModifier = 0;
  float HeadshotModifier = 0;
  std::span<const std::string_view> BuffIds;
  std::span<const std::string_view> Tags;
  /// A dynamic object that is spawned at the point of the hit.
  std::string_view HitSpawnId;
  // The damage formulas: the first is for damage to characters, the other two are for damage to
  // destructible objects.
  std::string_view StandardDamageRatingFormula;
  std::string_view EnvironmentalMinDamageFormula;
  std::string_view EnvironmentalMaxDamageFormula;

  // The following fields only affect how the projectile is shown.
  std::string_view ProjectileAssetName;
  std::span<const std::string_view> ProjectileAttachment;
  // A visible projectile that doesn't follow its target lands this much higher and farther than the
  // simulated one. `OffsetY` isn't used if `IsToGround` is set.
  float OffsetY = 0;
  float OffsetDir = 0;
};

}  // namespace Vantor
