/*
 * Provides the methods that formulas can call on "character" and "entity". For each object, a
 * static table links the name used in formulas to a member function. Most of these are templates,
 * so that one body serves several names, with the party, slot or getter as a template argument.
 * `FormulaEvaluator` sets `Data` and `Variables` before a formula runs, and the methods look up
 * entities only when called, so they see the state of that moment.
 */
#include "combat/health/formula_objects.h"

#include <cmath>
#include <functional>

#include "combat/health/health_sim_component.h"
#include "combat/health/rounding.h"
#include "combat/projectiles/projectile_info.h"
#include "entities/movement/cover_user_component.h"
#include "entities/movement/location.h"
#include "match/battle_context.h"
#include "platform/math/numbers.h"
#include "player_model/model/character_data.h"

namespace Vantor {

template <int slot>
int32_t FormulaCharacter::GetTier() const {
  // `Data` isn't checked here or in `GetValue`. The evaluator offers "character" to formulas only
  // if there is data.
  return Data->GetSlotTier(slot);
}

template <auto member>
int32_t FormulaCharacter::GetValue() const {
  // `std::invoke` accepts pointers to fields as well as to functions, so `Level` and
  // `GetTotalUpgradeValue` can share this method.
  return std::invoke(member, Data);
}

std::span<const Portway::FormulaMethod> FormulaCharacter::GetFormulaMethods() {
  using Character = TarvoShared::CharacterData;
  using Method = Portway::FormulaMethod;
  using Self = FormulaCharacter;
  // The strings are what formulas in the content refer to, so renaming one breaks the formulas
  // that use it. The table is static because the returned span points into it.
  static constexpr Method kMethods[] = {
      Method::Of<&Self::GetTier<Character::SLOT_WEAPON>>("getWeaponUpgradeValue"),
      Method::Of<&Self::GetTier<Character::SLOT_ARMOR>>("getArmorUpgradeValue"),
      Method::Of<&Self::GetTier<Character::SLOT_ACTIVE>>("getActiveUpgradeValue"),
      Method::Of<&Self::GetTier<Character::SLOT_PASSIVE>>("getPassiveUpgradeValue"),
      Method::Of<&Self::GetTier<Character::SLOT_DESTINY>>("getDestinyUpgradeValue"),
      Method::Of<&Self::GetValue<&Character::GetTotalUpgradeValue>>("getTotalUpgradeValue"),
      Method::Of<&Self::GetValue<&Character::Xp>>("getXpValue"),
      Method::Of<&Self::GetValue<&Character::Level>>("getLevelValue"),
      Method::Of<&Self::GetValue<&Character::Rank>>("getRankValue"),
  };
  return kMethods;
}

// `party` selects the source's or the target's id, and `ask` is the getter to call.
// `GetHealth<kTarget, kMax>`, for example, gives the target's maximum health. The result is 0 if
// the entity is gone or has no health component.
template <FormulaEntity::Party party, auto ask>
int32_t FormulaEntity::GetHealth() const {
  const EntityHandle entity = BattleContext::FindEntity(Variables.*party);
  const auto* health = entity.Find<HealthSimComponent>();
  return health ? (health->*ask)() : 0;
}

template <FormulaEntity::Party party, int slot>
int32_t FormulaEntity::GetRating() const {
  // Asks by id instead of looking for the entity, so that the rating outlives it. A projectile may
  // still need it after its shooter was destroyed.
  return BattleContext::GetPowerFor(Variables.*party, slot);
}

template <auto compute>
int32_t FormulaEntity::GetEnvironmentalDamage() const {
  // Formulas that aren't evaluated for a projectile get 0.
  if (!Variables.Projectile) return 0;
  // The charge is taken from `GetChargePct` and divided by 100 again. The damage thus follows the
  // same whole percentages that a formula sees in "getProjectileChargePct".
  return (Variables.Projectile->*compute)(Variables.Source, Variables.Target,
                                          static_cast<float>(GetChargePct()) / 100);
}

// Formulas know only integers here, so the answer is 1 or 0. It is also 0 if the target no longer
// exists.
int32_t FormulaEntity::IsTargetCovered() const {
  const Entity* target = BattleContext::FindEntity(Variables.Target);
  return target && target->Is(&CoverUserComponent::IsInCover) ? 1 : 0;
}

int32_t FormulaEntity::GetDistanceToTarget() const {
  const auto locate = [](InstanceId id) {
    return EntityHandle(BattleContext::FindEntity(id)).Find<LocationSimComponent>();
  };
  const LocationSimComponent* source = locate(Variables.Source);
  const LocationSimComponent* target = locate(Variables.Target);
  // A formula can't tell this 0 from two entities at the same position.
  if (!source || !target) return 0;
  // Formulas get whole numbers, so the distance is scaled before it is rounded up: 2.5 units
  // become 2500. Rounding up keeps even a tiny distance above 0.
  return Numbers::ToInt32(std::ceil(Length(target->GetPosition() - source->GetPosition()) * 1000));
}

int32_t FormulaEntity::GetChargePct() const { return RoundToPoints(Variables.ChargePct * 100); }

std::span<const Portway::FormulaMethod> FormulaEntity::GetFormulaMethods() {
  using Character = TarvoShared::CharacterData;
  using Method = Portway::FormulaMethod;
  using Self = FormulaEntity;
  // Short names for the template arguments below. They are pointers to members, so the choice of
  // party and getter is made at compile time.
  constexpr Party kSource = &FormulaVariables::Source;
  constexpr Party kTarget = &FormulaVariables::Target;
  constexpr auto kCurrent = &HealthSimComponent::GetCurrentHealth;
  constexpr auto kMax = &HealthSimComponent::GetMaxHealth;
  // "getCurHealth" and "getMaxHealth" refer to the source, although their names don't say so,
  // while those for the target do. A new method needs an entry here before formulas can call it.
  static constexpr Method kMethods[] = {
      Method::Of<&Self::GetRating<kSource, Character::SLOT_WEAPON>>("getSourceWeaponRating"),
      Method::Of<&Self::GetRating<kSource, Character::SLOT_ARMOR>>("getSourceArmorRating"),
      Method::Of<&Self::GetRating<kSource, Character::SLOT_ACTIVE>>("getSourceActiveRating"),
      Method::Of<&Self::GetRating<kSource, Character::SLOT_PASSIVE>>("getSourcePassiveRating"),
      Method::Of<&Self::GetRating<kSource, Character::SLOT_DESTINY>>("getSourceDestinyRating"),
      Method::Of<&Self::GetRating<kTarget, Character::SLOT_WEAPON>>("getTargetWeaponRating"),
      Method::Of<&Self::GetRating<kTarget, Character::SLOT_ARMOR>>("getTargetArmorRating"),
      Method::Of<&Self::GetRating<kTarget, Character::SLOT_ACTIVE>>("getTargetActiveRating"),
      Method::Of<&Self::GetRating<kTarget, Character::SLOT_PASSIVE>>("getTargetPassiveRating"),
      Method::Of<&Self::GetRating<kTarget, Character::SLOT_DESTINY>>("getTargetDestinyRating"),
      Method::Of<&Self::GetHealth<kSource, kCurrent>>("getCurHealth"),
      Method::Of<&Self::GetHealth<kSource, kMax>>("getMaxHealth"),
      Method::Of<&Self::GetHealth<kTarget, kCurrent>>("getTargetCurHealth"),
      Method::Of<&Self::GetHealth<kTarget, kMax>>("getTargetMaxHealth"),
      Method::Of<&Self::IsTargetCovered>("isTargetCovered"),
      Method::Of<&Self::GetDistanceToTarget>("distanceToTarget"),
      Method::Of<&Self::GetChargePct>("getProjectileChargePct"),
      Method::Of<&Self::GetEnvironmentalDamage<&ProjectileInfo::ComputeEnvironmentalMinDamage>>(
          "getProjectileEnvironmentalMinDamage"),
      Method::Of<&Self::GetEnvironmentalDamage<&ProjectileInfo::ComputeEnvironmentalMaxDamage>>(
          "getProjectileEnvironmentalMaxDamage"),
  };
  return kMethods;
}

}  // namespace Vantor
