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

/// A row of the sheet `Projectiles`, which all its shots share. Its texts live as long as the
/// content. Without a row the shot has no range and no effect.
struct ProjectileInfo {
  explicit ProjectileInfo(std::string_view projectile_id);

  /// Whether a shot at `target` follows him wherever he goes. Null for a fixed point.
  bool Follows(const Entity* target) const;

  // `charge_pct` is from 0 to 1.
  int ComputeStandardDamageRating(InstanceId source, InstanceId target, float charge_pct) const;
  int ComputeEnvironmentalMinDamage(InstanceId source, InstanceId target, float charge_pct) const;
  int ComputeEnvironmentalMaxDamage(InstanceId source, InstanceId target, float charge_pct) const;
  /// Random between the minimum and the maximum, both included. Uses one random number.
  int RollEnvironmentalDamage(SimRand& rng, InstanceId source, InstanceId target,
                              float charge_pct) const;

  std::string ProjectileId;

  // The flight, in units and seconds. Without a speed there is none.
  float ProjectileSpeed = 0;
  ProjectileMovementType MovementType = {};
  float ArcHeight = 0;
  /// It starts so far ahead of the muzzle.
  float ProjectileLength = 0;
  /// How far it flies without a target.
  float NoHitDistance = 0;
  bool SeekTarget = false;
  bool IsToGround = false;
  /// Between its arrival and the hit.
  float HitDelay = 0;

  // The hit
  ProjectileDamageType DamageType = {};
  ProjectileDamageLocation DamageLocation = {};
  std::string_view AoeVolumeId;
  // Parts of the damage that come on top, at full charge and for the head.
  float ChargeModifier = 0;
  float HeadshotModifier = 0;
  std::span<const std::string_view> BuffIds;
  std::span<const std::string_view> Tags;
  /// A dynamic object that it leaves there.
  std::string_view HitSpawnId;
  // Against characters, and against pieces of objects.
  std::string_view StandardDamageRatingFormula;
  std::string_view EnvironmentalMinDamageFormula;
  std::string_view EnvironmentalMaxDamageFormula;

  // The view
  std::string_view ProjectileAssetName;
  std::span<const std::string_view> ProjectileAttachment;
  // It seems to land so much higher, and so much farther.
  float OffsetY = 0;
  float OffsetDir = 0;
};

}  // namespace Vantor
