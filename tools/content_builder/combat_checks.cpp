/*
 * Checks the combat rows of one patch for values that are valid alone but do not work together. A
 * table pairs each sheet with a check, which runs for every row the patch has in that sheet.
 * Values are read through the patch and those below it, so a check can follow uids into rows that
 * the patch leaves alone. Findings go to the problems under the row being checked. Locators are
 * not looked up here: they are added to the references under their own sheet name.
 */
#include "combat_checks.h"

#include <algorithm>
#include <set>

#include "combat/buffs/buff_kinds.h"
#include "content/schema/actions_sheets.h"
#include "content/schema/characters_sheets.h"
#include "content/schema/combat_sheets.h"
#include "content/schema/shape_sheets.h"
#include "content/schema/world_sheets.h"
#include "entities/characters/model_locator_component.h"
#include "platform/text/enum_table.h"
#include "presentation/timelines/action_factory.h"

namespace Vantor {
namespace {

using Texts = std::vector<std::string>;

// Lives for one call of CheckCombat, as it holds references to its arguments. The checks share
// only the current row, so their order affects no more than the order of the reports.
class CombatChecks {
 public:
  CombatChecks(const SheetBuilder& patch, std::span<const SheetBuilder> below,
               const SheetBuilder& shapes, References& references, Problems& problems)
      : patch_(patch),
        below_(below),
        shapes_(shapes),
        references_(references),
        problems_(problems) {}

  void Run() {
    using Check = void (CombatChecks::*)(const std::string& uid);
    constexpr std::pair<SheetId, Check> kChecks[] = {
        {SheetId::Projectiles, &CombatChecks::CheckProjectile},
        {SheetId::ActionFire, &CombatChecks::CheckFireAction},
        {SheetId::ActionProjectileProtection, &CombatChecks::CheckProtection},
        {SheetId::ActionTimeline, &CombatChecks::CheckTimeline},
        {SheetId::Volumes, &CombatChecks::CheckVolume},
        {SheetId::Weapons, &CombatChecks::CheckWeapon},
        {SheetId::Buffs, &CombatChecks::CheckBuff},
        {SheetId::Characters, &CombatChecks::CheckFighter},
        {SheetId::DynamicObjects, &CombatChecks::CheckPieces},
    };
    for (const auto& [sheet, check] : kChecks) {
      for (const std::string& uid : patch_.GetUids(sheet)) {
        // Must be set before the check runs, since RefuseIf and AskForLocator report against it
        // even when the fault shows in a row that this one refers to.
        row_ = patch_.NameRow(uid, sheet);
        (this->*check)(uid);
      }
    }
  }

 private:
  // A row in the patch may state just a few columns; the others come from the patches below.
  // Chained lookups pass on uids that may be empty, and count on getting an empty value back.
  template <class T = std::string>
  T Get(const std::string& uid, Column column) const {
    return LayeredPatch{patch_, below_}.Get<T>(uid, column);
  }
  /// The cell's enumerator; the first one for an empty cell, and for an unknown word, which
  /// `CellReader` reports.
  template <class E>
  E GetWord(const std::string& uid, Column column) const {
    return Pellix::EnumTable<E>::Find(Get(uid, column)).value_or(E{});
  }
  template <class E>
  bool Is(const std::string& uid, Column column, E word) const {
    // An empty cell matches the first enumerator, so a column that is left out can still trigger a
    // check.
    return GetWord<E>(uid, column) == word;
  }
  bool Lacks(const std::string& uid, Column column) const { return Get(uid, column).empty(); }
  // Does not end the check, so one row can give several problems.
  void RefuseIf(bool is_wrong, const std::string& why) {
    if (is_wrong) row_.Report(why, problems_);
  }

  void CheckProjectile(const std::string& uid) {
    using Id = ProjectilesColumnId;
    using enum ProjectileDamageType;
    // Scripted projectiles may leave out all three formulas.
    if (!Is(uid, Id::DamageType, Scripted)) {
      RefuseIf(Lacks(uid, Id::StandardDamageRankFormula),
               "without StandardDamageRankFormula each hit takes twice the base health");
      RefuseIf(Lacks(uid, Id::EnvironmentalMinDamageFormula) ||
                   Lacks(uid, Id::EnvironmentalMaxDamageFormula),
               "it needs both environmental formulas, since it may hit a piece of something");
    }
    RefuseIf(Is(uid, Id::DamageType, Aoe) && Lacks(uid, Id::AoeVolumeId),
             "without AoeVolumeId it hits nobody");
    RefuseIf(Is(uid, Id::MovementType, ProjectileMovementType::Ellipsoid) &&
                 Get<float>(uid, Id::HitDelay) > 0,
             "an Ellipsoid with a HitDelay never hits");

    const auto hit_actions = Get<Texts>(uid, Id::HitActions);
    RefuseIf(
        !hit_actions.empty() && Is(uid, Id::DamageType, Target) && !Get<bool>(uid, Id::SeekTarget),
        "without SeekTarget its HitActions never play");
    for (const std::string& action : hit_actions) {
      // The column belongs to ActionVFX, so this concerns only actions with a row there.
      RefuseIf(Get<bool>(action, ActionVFXColumnId::UseLocation),
               action + " has UseLocation, but HitActions are given no place");
    }
  }

  void CheckFireAction(const std::string& uid) {
    using Id = ActionFireColumnId;
    using Shot = ProjectilesColumnId;
    RefuseIf(Lacks(uid, Id::Projectile), "it needs a Projectile");
    // Refuses if exactly one of the two is set. With tags and no override, false differs from
    // true; with neither, both sides are true.
    RefuseIf(Get<Texts>(uid, Id::OverrideTags).empty() != Lacks(uid, Id::ProjectileOverride),
             "OverrideTags and ProjectileOverride need each other");

    // Gathers every projectile that this action can fire, since each must work with the action's
    // own settings.
    Texts projectiles = Get<Texts>(uid, Id::ProjectileChargeOverride);
    projectiles.push_back(Get(uid, Id::Projectile));
    projectiles.push_back(Get(uid, Id::ProjectileOverride));
    // The overrides are optional, and an empty uid would be checked as if it were a projectile.
    std::erase(projectiles, "");
    for (const std::string& shot : projectiles) {
      RefuseIf(!Lacks(uid, Id::VfxKey) && !Lacks(shot, Shot::ProjectileAssetName),
               shot + " has art of its own, and with a VfxKey shows neither");
      if (Is(shot, Shot::DamageLocation, ProjectileDamageLocation::Target)) {
        RefuseIf(Get<bool>(shot, Shot::GoToGround),
                 shot + " has GoToGround: aimed at the floor it would land far below it");
        // A speed of 0 passes without a NoHitDistance; a speed of 9 does not.
        RefuseIf(Get<float>(shot, Shot::ProjectileSpeed) > 0 &&
                     Get<float>(shot, Shot::NoHitDistance) <= 0,
                 shot + " has no NoHitDistance: aimed at the sky it would not leave the muzzle");
      } else {
        RefuseIf(Is(shot, Shot::DamageLocation, ProjectileDamageLocation::Self) &&
                     Is(shot, Shot::DamageType, ProjectileDamageType::Target),
                 shot + " is fired at nobody, and without an area does nothing");
      }
    }
  }

  void CheckProtection(const std::string& uid) {
    using Id = ActionProjectileProtectionColumnId;
    RefuseIf(Lacks(uid, Id::Key), "it needs a Key");
    // A row that does not activate protection needs only the Key.
    RefuseIf(Get<bool>(uid, Id::Activate) && Lacks(uid, Id::VolumeId), "it needs a VolumeId");
  }

  void CheckTimeline(const std::string& uid) {
    const auto times = Get<std::vector<int32_t>>(uid, ActionTimelineColumnId::Times);
    // Equal times are allowed, so several actions can start together.
    RefuseIf(!std::ranges::is_sorted(times), "its Times must not go backward");
    // The last time stands for all, as they are sorted. An action at 200 passes with a TotalTime
    // of 200 and is refused with 150.
    RefuseIf(!times.empty() && times.back() > Get<int32_t>(uid, ActionTimelineColumnId::TotalTime),
             "actions after its TotalTime never fire");
  }

  void CheckVolume(const std::string& uid) {
    using Id = VolumesColumnId;
    using enum VolumeType;
    // A prism gets its outline from its corners, all other types from the radius.
    const bool has_outline = Is(uid, Id::VolumeType, Prism)
                                 ? !Get<std::vector<float>>(uid, Id::PolygonVerts).empty()
                                 : Get<float>(uid, Id::Radius) > 0;
    // A sphere needs no height. A Cylinder with a Radius of 1 and no Height is refused.
    const bool has_height = Is(uid, Id::VolumeType, Sphere) || Get<float>(uid, Id::Height) > 0;
    RefuseIf(Is(uid, Id::VolumeType, Unknown) || !has_outline || !has_height,
             "it holds nobody without a VolumeType and the sizes of that");
  }

  void CheckWeapon(const std::string& uid) {
    using Id = WeaponsColumnId;
    RefuseIf(Lacks(uid, Id::FireAction) && Lacks(uid, Id::FireScriptId),
             "without FireAction or FireScriptId it fires nothing");
    RefuseIf(Get<float>(uid, Id::Range) <= 0, "without a Range the computer never fires it");
    if (Get<bool>(uid, Id::IsChargeShot)) {
      // The percentage is a fraction: 1 is a full charge.
      RefuseIf(Get<float>(uid, Id::ChargeTime) <= 0 || Get<float>(uid, Id::MinimumChargePct) > 1,
               "it charges only with a ChargeTime, and to a MinimumChargePct of 1 at most");
      // The checks of heat and Cooldown below are for weapons that do not charge.
      return;
    }
    RefuseIf(Get<int32_t>(uid, Id::HeatGeneration) > 0 &&
                 Get<int32_t>(uid, Id::OverHeatCoolingRate) <= 0,
             "without OverHeatCoolingRate it stays overheated for ever");

    const std::string timeline = Get(uid, Id::FireAction);
    const auto times = Get<std::vector<int32_t>>(timeline, ActionTimelineColumnId::Times);
    const auto actions = Get<Texts>(timeline, ActionTimelineColumnId::Actions);
    // Such a weapon is exempt from the comparison with the Cooldown.
    if (Get<bool>(uid, Id::BlockWeaponWhileProcessing)) return;
    // The two lists are paired by index and may differ in length, so only the common part is
    // compared.
    for (size_t i = 0; i < std::min(times.size(), actions.size()); i++) {
      // Times are in milliseconds and the Cooldown in seconds. A shot at 200 is refused with a
      // Cooldown of 0.2, as 200 >= 200, and passes with 1. Shots at time 0 always pass, even
      // without a Cooldown.
      RefuseIf(ActionFactory::IsFireAction(actions[i]) && times[i] > 0 &&
                   static_cast<float>(times[i]) >= Get<float>(uid, Id::Cooldown) * 1000,
               "the next shot would cancel " + actions[i] + ", which comes after the Cooldown");
    }
  }

  void CheckBuff(const std::string& uid) {
    using Id = BuffsColumnId;
    const auto modifier = GetWord<BuffModifier>(uid, Id::Modifier);
    // Only modifiers whose kind is a rating are restricted; others may use any ApplyValueAs.
    RefuseIf(BuffKind::Of(modifier).IsRating && !Is(uid, Id::ApplyValueAs, BuffApplyAs::Relative),
             "its value is a rating, so ApplyValueAs must be Relative");
  }

  void CheckFighter(const std::string& uid) {
    using Id = CharactersColumnId;
    const auto weapons = Get<Texts>(uid, Id::WeaponIds);
    // Characters without weapons need neither health nor a shape to aim at.
    if (weapons.empty()) return;
    RefuseIf(Lacks(uid, Id::HealthComponentDataUid),
             "without HealthComponentDataUid it counts as dead");
    const auto charging = std::ranges::count_if(weapons, [this](const std::string& weapon) {
      return Get<bool>(weapon, WeaponsColumnId::IsChargeShot);
    });
    // Either all weapons charge or none does: one of two is refused, two of two pass.
    RefuseIf(charging > 0 && charging < std::ssize(weapons),
             "its weapons take turns, and one that charges cannot carry the heat of the others");

    const std::string model = Get(uid, Id::AssetName);
    const auto limbs = shapes_.Get<Texts>(model, CollidersColumnId::Name);
    // The sum is 0 only if both names are missing, so either one is enough.
    RefuseIf(std::ranges::count(limbs, "col_Body") + std::ranges::count(limbs, "col_Head") == 0,
             "its shape needs a col_Body or a col_Head to be aimed at");
    for (const std::string& locator : FindLocators(uid)) AskForLocator(model, locator);
  }

  /// The locators named in the timelines of a character and its weapons.
  std::set<std::string> FindLocators(const std::string& uid) const {
    using Id = CharactersColumnId;
    using Weapon = WeaponsColumnId;
    Texts timelines;
    for (const Column column : {Id::OnActiveTimeline, Id::OnDeactivateTimeline, Id::OnDeathTimeline,
                                Id::OnFootstepTimeline}) {
      timelines.push_back(Get(uid, column));
    }
    for (const Column column : {Id::MeleeWeaponId, Id::MeleeDefenseWeaponId}) {
      // A melee weapon names its timeline in its own row, hence the second lookup.
      timelines.push_back(Get(Get(uid, column), MeleeWeaponsColumnId::TimelineUid));
    }
    for (const std::string& weapon : Get<Texts>(uid, Id::WeaponIds)) {
      for (const Column column :
           {Weapon::FireAction, Weapon::OverheatAction, Weapon::PostCooldownAction,
            Weapon::ChargeUpStartTimeline, Weapon::ChargeUpEndTimeline}) {
        timelines.push_back(Get(weapon, column));
      }
    }
    std::set<std::string> locators;
    for (const std::string& timeline : timelines) {
      for (const std::string& action : Get<Texts>(timeline, ActionTimelineColumnId::Actions)) {
        // An action may be of either kind, so both columns are asked. The one that does not apply
        // gives an empty name, which is erased below.
        locators.insert(Get(action, ActionFireColumnId::LocatorName));
        locators.insert(Get(action, ActionVFXColumnId::LocatorName));
      }
    }
    locators.erase("");
    return locators;
  }

  void CheckPieces(const std::string& uid) {
    using Id = DamageablePieceDataColumnId;
    const std::string model = Get(uid, DynamicObjectsColumnId::AssetName);
    const auto colliders = shapes_.Get<Texts>(model, CollidersColumnId::Name);
    // The object names a component, and the component lists the pieces.
    const auto pieces = Get<Texts>(Get(uid, DynamicObjectsColumnId::DamageableComponentDataUid),
                                   DamageableComponentDataColumnId::DamageablePieceDataUid);
    for (const std::string& piece : pieces) {
      const std::string prefix = Get(piece, Id::ColliderPrefix);
      // The text may be anywhere in the collider's name: "roof" matches "roof_1" and also
      // "old_roof".
      const auto is_its = [&](const std::string& name) { return name.find(prefix) != name.npos; };
      // An empty prefix is found in every name, so it needs a test of its own.
      RefuseIf(prefix.empty() || std::ranges::none_of(colliders, is_its),
               "nothing can hit " + piece + ": no collider has its ColliderPrefix");
      // Only a piece with health of its own needs a locator.
      if (!Lacks(piece, Id::HealthComponentDataUid)) {
        AskForLocator(model, Get(piece, Id::LocatorId));
      }

      std::string support = Get(piece, Id::SupportedPieceUid);
      RefuseIf(!support.empty() && std::ranges::count(pieces, support) == 0,
               piece + " is supported by a piece of something else");
      // Follows the supports until they return to this piece. If roof rests on wall and wall on
      // roof, the first step from wall gives roof and the walk ends. A chain that ends stays
      // empty. The limit stops a walk caught in a loop that leaves this piece out; a loop through
      // it has at most as many steps as there are pieces.
      for (size_t i = 0; i < pieces.size() && support != piece; i++) {
        support = Get(support, Id::SupportedPieceUid);
      }
      RefuseIf(support == piece, piece + " would in the end support itself");
    }
  }

  // Only records the need, as in "hut/locator_roof"; a missing locator becomes a problem when the
  // references are resolved.
  void AskForLocator(const std::string& model, const std::string& name) {
    references_.Add(row_, {.Refers = {kLocatorsSheet}},
                    model + "/" + std::string(ModelLocatorComponent::LOCATOR_PREFIX) + name);
  }

  const SheetBuilder& patch_;
  std::span<const SheetBuilder> below_;
  const SheetBuilder& shapes_;
  References& references_;
  Problems& problems_;
  /// The row that is being checked.
  CellName row_;
};

}  // namespace

void CheckCombat(const SheetBuilder& patch, std::span<const SheetBuilder> below,
                 const SheetBuilder& shapes, References& references, Problems& problems) {
  CombatChecks(patch, below, shapes, references, problems).Run();
}

}  // namespace Vantor
