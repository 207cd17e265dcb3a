/*
 * Defines what a buff does through its modifier besides changing a number on request: the
 * capabilities it blocks, the stored value it recomputes and its periodic effect. The table is
 * built at compile time and indexed by the modifier. Periodic effects work out a signed amount of
 * health and hand it to `ChangeHealth`, which heals the owner or sends the damage through
 * `DamageManager`. Rows that hold only a modifier, such as `Damage`, have no action of their own
 * here.
 */
#include "combat/buffs/buff_kinds.h"

#include <algorithm>
#include <array>

#include "combat/abilities/ability_sim_component.h"
#include "combat/buffs/buff.h"
#include "combat/buffs/buff_controller.h"
#include "combat/health/damage_manager.h"
#include "combat/health/health_sim_component.h"
#include "combat/weapons/weapon_sim_component.h"
#include "core/logging/debug.h"
#include "entities/movement/movement_sim_component.h"
#include "game/game_service.h"
#include "shared_support/integers.h"

namespace Vantor {
namespace {

// Adapts a member function to the signature of `BuffKind::Recompute`. The member is a template
// argument, so the result is a plain function pointer that fits into the table. Owners without the
// component are skipped.
template <class T, void (T::*update)()>
void RecomputeIn(Entity& owner) {
  if (T* component = owner.Get<T>()) (component->*update)();
}

/// Passes the speed that results from all buffs to the movement component, which doesn't query
/// buffs itself.
void ChangeSpeed(Entity& owner) {
  auto* movement = owner.Get<MovementSimComponent>();
  if (!movement) return;
  // Each call starts from the base speed, so repeated calls don't add up and a removed buff leaves
  // nothing behind.
  movement->UpdateTotalSpeed(BuffController::ApplyModifiers(BuffModifier::Movement, &owner,
                                                            movement->GetBaseThousandths()));
}

/// Returns null if the owner is dead or has no health component.
HealthSimComponent* GetLivingHealth(const Entity& owner) {
  auto* health = owner.Get<HealthSimComponent>();
  return health && !health->IsDead() ? health : nullptr;
}

/// Heals the buff's owner, or damages it if `gain` is negative. As in an attack, the buffs of
/// source and owner modify the damage.
void ChangeHealth(const Buff& buff, Entity& owner, int64_t gain) {
  HealthSimComponent* health = GetLivingHealth(owner);
  if (!health || gain == 0) return;
  // `gain` has 64 bits because the difference of two `int` values may not fit into an `int`. The
  // amount is brought back into that range here.
  const int amount = Portway::SharedUtils::Saturate(std::abs(gain));
  if (gain > 0) {
    health->Heal(amount, HealthModifierType::BuffHeal, false);
    return;
  }
  // The buff's own tags become the tags of the damage, so the validators of other buffs can match
  // them.
  DamageManager::DamageEntity(amount, owner,
                              {.Source = buff.GetSourceInstanceId(),
                               .Type = HealthModifierType::BuffDamage,
                               .Tags = buff.GetInfo().Tags,
                               .Rng = &Service::GetSim().GetSimRand()});
}

void ModifyHealth(const Buff& buff, Entity& owner) {
  const HealthSimComponent* health = GetLivingHealth(owner);
  if (!health) return;
  // The buff yields the health that the owner should have, and only the difference is applied. If
  // a buff sets 50 % of a maximum of 1000, an owner with 300 health is healed by 200, and one with
  // 800 takes 300 damage before modifiers.
  const int64_t wanted = buff.ApplyBuffModifier(health->GetCurrentHealth(), health->GetMaxHealth());
  ChangeHealth(buff, owner, wanted - health->GetCurrentHealth());
}

/// Returns the health that each periodic effect of the buff gives or takes. The number of stacks
/// doesn't matter.
int GetAmountOverTime(const Buff& buff, std::string_view complaint) {
  // The rating is converted without `ApplyBuffModifier`, so another way of applying the value
  // would have no influence. The resulting 0 makes `ChangeHealth` do nothing.
  if (buff.GetInfo().ApplyValueAs != BuffApplyAs::Relative) {
    Debug::LogWarningFormat(complaint, buff.GetInfo().Uid);
    return 0;
  }
  // `GetValue()` is the value of a single stack. The lower limit keeps a negative result from
  // turning healing into damage or damage into healing.
  return std::max(GameService::Get().DamageManager->CalculateBaseDamage(buff.GetValue()), 0);
}

void HealOverTime(const Buff& buff, Entity& owner) {
  constexpr auto kComplaint =
      "[HealingOverTimeBuff.TriggerProc] HoT buff {0} needs to be set to relative!";
  ChangeHealth(buff, owner, GetAmountOverTime(buff, kComplaint));
}

void DamageOverTime(const Buff& buff, Entity& owner) {
  constexpr auto kComplaint =
      "[DamageOverTimeBuff.TriggerProc] DoT buff {0} needs to be set to relative!";
  ChangeHealth(buff, owner, -GetAmountOverTime(buff, kComplaint));
}

// Gives each list static storage, because `BuffKind::Blocks` is a span and doesn't own its
// elements.
template <Capability... capabilities>
constexpr Capability kThese[] = {capabilities...};

// The function keeps `using enum` local. Some words, such as `Movement`, exist in both enums, so
// those of `BuffModifier` need the prefix `M::`.
constexpr auto MakeBuffKinds() {
  using enum Capability;
  using M = BuffModifier;
  using Gun = WeaponSimComponent;
  return std::to_array<BuffKind>({
      {M::None},
      {.Modifier = M::Health, .TriggerProc = ModifyHealth},
      {M::Damage},
      {M::Defense},
      {M::IncapacitateAll, kThese<Movement, Aim, Weapon, Ability, CoverUsage, TagTeamSwap,
                                  StanceChanging, MeleeAttack, MeleeDefense>},
      {M::IncapacitateMovement, kThese<Movement>},
      {M::IncapacitateAim, kThese<Aim>},
      {M::IncapacitateWeapon, kThese<Weapon>},
      {M::IncapacitateAbility, kThese<Ability>},
      {M::IncapacitateTagTeamSwap, kThese<TagTeamSwap>},
      {M::IncapacitateStanceChanging, kThese<StanceChanging>},
      {M::IncapacitateMeleeAttack, kThese<MeleeAttack>},
      {M::IncapacitateMeleeDefense, kThese<MeleeDefense>},
      {M::WeaponCooldown},
      {M::WeaponOverheatCooling, {}, RecomputeIn<Gun, &Gun::UpdateTotalOverheatCoolingRate>},
      {M::WeaponNormalCooling, {}, RecomputeIn<Gun, &Gun::UpdateTotalNormalCoolingRate>},
      {M::WeaponHeatGeneration, {}, RecomputeIn<Gun, &Gun::UpdateTotalHeatPerShot>},
      {M::AbilityCooldown,
       {},
       RecomputeIn<AbilitySimComponent, &AbilitySimComponent::UpdateTotalCooldown>},
      {M::Movement, {}, ChangeSpeed},
      {.Modifier = M::HealingOverTime, .TriggerProc = HealOverTime, .IsRating = true},
      {.Modifier = M::DamageOverTime, .TriggerProc = DamageOverTime, .IsRating = true},
      {M::DamageRating},
      {M::DefenseRating},
  });
}

constexpr auto kBuffKinds = MakeBuffKinds();
// `Of` uses the modifier's number as an index, so a missing or misplaced row would give a buff the
// behaviour of another modifier.
static_assert(kBuffKinds.size() == EnumTable<BuffModifier>::GetNames().size() &&
                  std::ranges::is_sorted(kBuffKinds, {}, &BuffKind::Modifier),
              "MakeBuffKinds() needs a row for each word of BuffModifier, in their order");

}  // namespace

const BuffKind& BuffKind::Of(BuffModifier modifier) {
  // For a number outside the table, `at` throws instead of reading past the end.
  return kBuffKinds.at(static_cast<size_t>(modifier));
}

}  // namespace Vantor
