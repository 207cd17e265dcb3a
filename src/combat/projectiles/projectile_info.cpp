/*
 * Reads one row of the sheet into typed fields, and answers what depends on them: whether a
 * projectile follows its target, and how much damage it does. The damage isn't a number in the row
 * but a formula, which is evaluated anew at each call with the shooter, the target, this row and
 * the charge. Characters get a single rating, whereas destructible pieces get a random amount
 * between two formula results.
 */
#include "combat/projectiles/projectile_info.h"

#include <algorithm>

#include "combat/health/formula_evaluator.h"
#include "content/content_database.h"
#include "content/schema/world_sheets.h"
#include "core/logging/debug.h"
#include "core/utils/sim_rand.h"
#include "core/utils/string_utils.h"
#include "entities/characters/character_component.h"
#include "game/game_service.h"
#include "shared_support/integers.h"

namespace Vantor {

ProjectileInfo::ProjectileInfo(std::string_view projectile_id) : ProjectileId(projectile_id) {
  using Columns = ProjectilesColumnId;
  const Row& row = Service::GetContentDatabase().GetRow(SheetId::Projectiles, projectile_id);
  if (!row.Exists()) {
    Debug::LogErrorFormat("There is no projectile {0}", projectile_id);
    // The type `Scripted` prevents any damage. With another type, the missing damage formulas would
    // result in very high damage.
    DamageType = ProjectileDamageType::Scripted;
    // The other fields keep their defaults. As the speed is 0, such a projectile arrives at once.
    return;
  }
  const auto text = [&](Column column) { return row.GetString(column, ""); };

  // A value that isn't above 0 means that there is no flight: `ProjectileCourse` then computes a
  // movement time of 0.
  ProjectileSpeed = row.GetFloat(Columns::ProjectileSpeed);
  MovementType = StringUtils::ParseEnum<ProjectileMovementType>(text(Columns::MovementType));
  ArcHeight = row.GetFloat(Columns::ArcHeight);
  ProjectileLength = row.GetFloat(Columns::ProjectileLength);
  NoHitDistance = row.GetFloat(Columns::NoHitDistance);
  SeekTarget = row.GetBool(Columns::SeekTarget);
  IsToGround = row.GetBool(Columns::GoToGround);
  HitDelay = row.GetFloat(Columns::HitDelay);

  // These two decide in `ProjectileHitBehaviour` who is damaged. `Aoe` ignores the location, while
  // `Target` uses it to choose between the target and the shooter.
  DamageType = StringUtils::ParseEnum<ProjectileDamageType>(text(Columns::DamageType));
  DamageLocation = StringUtils::ParseEnum<ProjectileDamageLocation>(text(Columns::DamageLocation));
  AoeVolumeId = text(Columns::AoeVolumeId);
  ChargeModifier = row.GetFloat(Columns::ChargeMod);
  HeadshotModifier = row.GetFloat(Columns::HeadshotMod);
  BuffIds = row.GetStringArray(Columns::BuffIds);
  Tags = row.GetStringArray(Columns::Tags);
  HitSpawnId = text(Columns::HitSpawnId);
  StandardDamageRatingFormula = text(Columns::StandardDamageRankFormula);
  EnvironmentalMinDamageFormula = text(Columns::EnvironmentalMinDamageFormula);
  EnvironmentalMaxDamageFormula = text(Columns::EnvironmentalMaxDamageFormula);

  ProjectileAssetName = text(Columns::ProjectileAssetName);
  ProjectileAttachment = row.GetStringArray(Columns::ProjectileAttachment);
  OffsetY = row.GetFloat(Columns::OffsetY);
  OffsetDir = row.GetFloat(Columns::OffsetDir);
}

bool ProjectileInfo::Follows(const Entity* target) const {
  // A character can force projectiles to follow it, even if the row doesn't ask for that.
  return target && (SeekTarget || target->Is(&CharacterComponent::HasForceSeekTargetSet));
}

static int EvaluateForShot(std::string_view formula, const FormulaVariables& variables) {
  return GameService::Get().FormulaEvaluator->EvaluateFormula(formula, variables);
}

int ProjectileInfo::ComputeStandardDamageRating(InstanceId source, InstanceId target,
                                                float charge_pct) const {
  return EvaluateForShot(StandardDamageRatingFormula, {source, target, this, charge_pct});
}

int ProjectileInfo::ComputeEnvironmentalMinDamage(InstanceId source, InstanceId target,
                                                  float charge_pct) const {
  return EvaluateForShot(EnvironmentalMinDamageFormula, {source, target, this, charge_pct});
}

int ProjectileInfo::ComputeEnvironmentalMaxDamage(InstanceId source, InstanceId target,
                                                  float charge_pct) const {
  return EvaluateForShot(EnvironmentalMaxDamageFormula, {source, target, this, charge_pct});
}

// If the formulas give 10 and 15, the result is from 10 to 15. If they give 12 and 8, the maximum
// is raised to 12, and the result is 12.
int ProjectileInfo::RollEnvironmentalDamage(SimRand& rng, InstanceId source, InstanceId target,
                                            float charge_pct) const {
  const int least = ComputeEnvironmentalMinDamage(source, target, charge_pct);
  // The maximum must not be below the minimum.
  const int most = std::max(ComputeEnvironmentalMaxDamage(source, target, charge_pct), least);
  // `Range` excludes its upper limit, hence the added 1: for 10 to 15 it gets 10 and 16. The
  // saturated addition keeps the largest integer from overflowing into a negative limit.
  return rng.Range(least, Portway::SharedUtils::AddSaturated(most, 1));
}

}  // namespace Vantor
