/*
 * Converts damage ratings into damage and takes it from the target's health. A rating first passes
 * through the buffs of both sides, and is then divided into the base health, which is read once on
 * construction. `DamageEntity` adds the critical bonus, applies the buffs for the amount, reduces
 * the health and finally reports the result in an event. Results too large for an `int` are
 * clamped.
 */
#include "combat/health/damage_manager.h"

#include "combat/buffs/buff_controller.h"
#include "combat/health/health_sim_component.h"
#include "combat/health/rounding.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "match/battle_context.h"
#include "player_model/context/game_constants.h"
#include "shared_support/integers.h"

namespace Vantor {

namespace Integers = Portway::SharedUtils;

DamageManager::DamageManager()
    : base_health_(TarvoShared::ConstantUtils::Get(Service::GetContentDatabase(),
                                                   TarvoShared::GameConstants::BASE_HEALTH)) {}

int DamageManager::CalculateBaseDamage(int damage_rating) const {
  const int64_t rating = damage_rating;
  // The division below needs a positive rating, so lower ones have a formula of their own: -2000
  // gives 4 times the base health.
  if (rating < 1) return Integers::Saturate((2 - rating / RATING_PRECISION) * base_health_);
  const int64_t whole = int64_t{base_health_} * RATING_PRECISION;
  // Rounds up, so a positive base health never gives 0. With a base health of 100, a rating of
  // 3000 gives 33 and a remainder, hence 34.
  return Integers::Saturate(whole / rating + (whole % rating > 0 ? 1 : 0));
}

int DamageManager::CalculateBaseDamage(int damage_rating, const Entity* target,
                                       const DamageCause& cause) const {
  const Entity* source = BattleContext::FindEntity(cause.Source);
  // No random generator is passed, since this only computes a number. `DamageEntity` passes it
  // when the hit really happens.
  damage_rating = BuffController::ApplyDamageBuffModifiers(
      BuffModifier::DamageRating, source, target, cause.Tags, damage_rating, nullptr);
  damage_rating = BuffController::ApplyDefenseBuffModifiers(
      BuffModifier::DefenseRating, source, target, cause.Tags, damage_rating, nullptr);
  return CalculateBaseDamage(damage_rating);
}

int DamageManager::DamageEntity(int damage, Entity& target, const DamageCause& cause) {
  // A damage of 200 with a modifier of 0.5 becomes 300. The buffs below work on this increased
  // amount.
  damage = Integers::AddSaturated(
      damage, RoundToPoints(static_cast<float>(damage) * cause.CriticalModifier));

  // Handles are used because the calls below can lead to the destruction of either entity, after
  // which a handle is empty.
  const EntityHandle source = BattleContext::FindEntity(cause.Source);
  const EntityHandle victim = &target;
  damage = BuffController::ApplyDamageBuffModifiers(BuffModifier::Damage, source.Get(), &target,
                                                    cause.Tags, damage, cause.Rng);
  damage = BuffController::ApplyDefenseBuffModifiers(BuffModifier::Defense, source.Get(), &target,
                                                     cause.Tags, damage, cause.Rng);
  BuffController::CheckForOnProcEvents(source.Get());
  BuffController::CheckForOnProcEvents(victim.Get());

  auto* health = victim.Find<HealthSimComponent>();
  if (!health) return 0;
  const int dealt = health->ApplyDamage(damage, cause.Type);
  // If the damage led to the target's removal, no event is sent, but the caller still learns the
  // amount.
  if (!victim) return dealt;

  EntityDamagedEventInfo info;
  info.Source = source.Get();
  info.Attacked = &target;
  info.DamageDealt = dealt;
  // 1 is added because observers of the event may divide by this number.
  info.MaxPossibleDamage = Integers::AddSaturated(damage, 1);
  info.IsCritical = cause.CriticalModifier > 0;
  info.IsHeadshot = cause.IsHeadshot;
  info.DamageTags = cause.Tags;
  info.ProjectileEntity = cause.Projectile;
  SendSimEvent(EventId::EntityDamaged, info);
  return dealt;
}

}  // namespace Vantor
