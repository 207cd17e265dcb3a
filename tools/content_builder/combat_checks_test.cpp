/*
 * Shows that each combat rule reports its own message. A base patch with a working archer and a
 * breakable hut must first build without problems. Then each case writes a second patch that
 * spoils one thing, builds everything again and searches the reported problems for a part of the
 * expected message.
 */
#include "combat_checks.h"

#include <gtest/gtest.h>

#include "core/utils/string_utils.h"
#include "testing/test_content.h"

namespace Vantor {
namespace {

TEST(CombatChecks, RefuseRowsThatWouldFailSilently) {
  const Pellix::TestApplication application;
  TestContent content;
  // The elf gets the locator that its bow fires from. The hut is made of two pieces, named like
  // the locators that the base patch asks for.
  content.Write(
      "art/things/a.table",
      "[Objects]\nfx_dart\nelf\nelf/locator_bow\n\n[Materials] | Shader\npaint | Pellix/Lit\n\n"
      "[Colors] | Value\nred | 1 0 0\n\n[Shapes: entries] | Shape | Color\nblock | Box | red\n\n"
      "[Pieces] | Body | Material\nhut/roof | block | paint\nhut/wall | block | paint\n");
  // The hut has neither col_Body nor col_Head, which the case that gives the elf its shape relies
  // on.
  content.Write("shapes/a.table", "[Colliders] | Name\nelf | col_Body\nhut | roof_1, wall_1\n");
  // The numbers sit close to the limits: the shot at 200 ms equals the TotalTime, so 150 is too
  // short, and a Cooldown of 0.2 seconds is no longer enough. The dart leaves DamageType and
  // DamageLocation empty, which both read as Target.
  content.Write(
      "patches/base/a.table",
      "[Projectiles] | ProjectileAssetName | ProjectileSpeed | NoHitDistance | "
      "StandardDamageRankFormula | EnvironmentalMinDamageFormula | "
      "EnvironmentalMaxDamageFormula\ndart | fx_dart | 9 | 9 | 1000 | 1 | 2\n\n"
      "[ActionVFX] | UseLocation\nact_vfx_hit\nact_vfx_there | true\n\n"
      "[ActionFire] | Projectile | LocatorName\nact_fire_dart | dart | bow\n\n"
      "[ActionTimeline] | Times | Actions | TotalTime\nshoot | 200 | act_fire_dart | 200\n\n"
      "[Weapons] | FireAction | Cooldown | Range | ChargeTime | IsChargeShot\n"
      "bow | shoot | 1 | 9\nsling | shoot | 1 | 9 | 1 | true\n\n"
      "[HealthComponentData] | HealthFormula\nhp | 9\n\n"
      "[Characters] | AssetName | WeaponIds | HealthComponentDataUid\nelf | elf | bow | hp\n\n"
      "[DamageablePieceData] | ColliderPrefix | LocatorId | HealthComponentDataUid | "
      "SupportedPieceUid\nroof | roof | roof | hp | wall\nwall | wall | wall | hp\n\n"
      "[DamageableComponentData] | DamageablePieceDataUid\npieces | roof, wall\n\n"
      "[DynamicObjects] | AssetName | DamageableComponentDataUid\nhut | hut | pieces\n");
  // Must come before the cases, or a message could stem from the base patch.
  ASSERT_EQ(content.Build(), std::vector<std::string>());

  // Only the patch's own rows are checked, so it must also name the rows that use a changed row.
  const std::string users =
      "\n\n[ActionFire]\nact_fire_dart\n\n[Characters]\nelf\n\n"
      "[DynamicObjects]\nhut";
  // A case states only the columns it spoils; the rest of the row comes from the base patch.
  // "blank" and "blunt" are new rows, so their missing formulas are not filled in.
  const struct {
    std::string Table;
    std::string Problem;
  } kCases[] = {
      {"[Projectiles]\nblank", "twice the base health"},
      {"[Projectiles] | StandardDamageRankFormula\nblunt | 1", "both environmental formulas"},
      {"[Projectiles] | DamageType\ndart | Aoe", "without AoeVolumeId"},
      {"[Projectiles] | MovementType | HitDelay\ndart | Ellipsoid | 1", "never hits"},
      {"[Projectiles] | HitActions\ndart | act_vfx_hit", "without SeekTarget"},
      {"[Projectiles] | HitActions | SeekTarget\ndart | act_vfx_there | true", "has UseLocation"},
      {"[Projectiles] | GoToGround\ndart | true", "dart has GoToGround"},
      {"[Projectiles] | NoHitDistance\ndart | 0", "dart has no NoHitDistance"},
      {"[Projectiles] | DamageLocation\ndart | Self", "dart is fired at nobody"},
      {"[ActionFire] | VfxKey\nact_fire_dart | hand", "shows neither"},
      {"[ActionFire] | LocatorName\nact_fire_dart | horn", "no \"elf/locator_horn\""},
      {"[ActionProjectileProtection] | Key | Activate\nact_projProtect | k | true", "a VolumeId"},
      {"[ActionTimeline] | TotalTime\nshoot | 150", "never fire"},
      {"[Volumes] | VolumeType | Radius\ncan | Cylinder | 1", "holds nobody"},
      {"[Buffs] | Modifier | ApplyValueAs\nrash | DamageOverTime | RelativePercent",
       "must be Relative"},
      {"[Weapons] | HeatGeneration\nbow | 1", "overheated for ever"},
      {"[Weapons] | Cooldown\nbow | 0.2", "would cancel act_fire_dart"},
      {"[Weapons] | ChargeTime\nsling | 0", "only with a ChargeTime"},
      {"[Characters] | WeaponIds\nelf | bow, sling", "cannot carry the heat"},
      {"[Characters] | AssetName\nelf | hut", "needs a col_Body"},
      {"[DamageablePieceData] | ColliderPrefix\nroof | attic", "nothing can hit roof"},
      {"[DamageablePieceData] | LocatorId\nroof | attic", "no \"hut/locator_attic\""},
      {"[DamageablePieceData] | SupportedPieceUid\nwall | roof", "support itself"},
  };
  for (const auto& [table, problem] : kCases) {
    // Each case uses the same path, so its table takes the place of the one before.
    content.Write("patches/autumn/a.table", table + users);
    const std::string told = Pellix::StringUtils::ListToString(content.Build(), "\n");
    // Searches for a part, since a case may cause more problems than its own: "blank" lacks all
    // three formulas and breaks two rules.
    EXPECT_NE(told.find(problem), std::string::npos) << table << "\n" << told;
  }
}

}  // namespace
}  // namespace Vantor
