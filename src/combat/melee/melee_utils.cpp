/*
 * Connects the melee components with the rest of the character. Starting an attack or defense
 * first asks the component, which may refuse, and then adds tags to the fighter. The functions for
 * the end give the capabilities back, remove the same tags and announce the end. Events along the
 * way can destroy the fighter, so the code holds it by a handle and checks that before each
 * further use.
 */
#include "combat/melee/melee_utils.h"

#include "combat/abilities/ability_sim_component.h"
#include "combat/health/health_sim_component.h"
#include "combat/melee/melee_attack_sim_component.h"
#include "combat/melee/melee_defense_sim_component.h"
#include "entities/characters/character_component.h"
#include "entities/characters/entity_tag_utils.h"
#include "entities/movement/movement_sim_component.h"
#include "game/game_utils.h"

namespace Vantor {
namespace {

using MeleeTags = std::initializer_list<std::string_view>;

void AddMeleeTags(const EntityHandle& fighter, MeleeTags tags) {
  for (const std::string_view tag : tags) {
    if (fighter) EntityTagUtils::AddTag(*fighter.Get(), tag);
  }
}

// The event comes last, so its observers find a fighter that has its capabilities back and no
// longer has the melee tags.
void EndMelee(const EntityHandle& fighter, MeleeTags tags, EventId ended) {
  MeleeWeapon::SetBusy(fighter, false);
  for (const std::string_view tag : tags) {
    if (fighter) EntityTagUtils::RemoveTag(*fighter.Get(), tag);
  }
  if (fighter) SendSimEvent(ended, *fighter.Get());
}

}  // namespace

bool MeleeUtils::StartMeleeAttack(Entity& entity, const Entity* target) {
  // Taken before the attack starts, because `entity` may be gone when `Attack` returns. The result
  // is true even then.
  const EntityHandle fighter = &entity;
  auto* attack = entity.Get<MeleeAttackSimComponent>();
  if (!attack || !attack->Attack(target)) return false;
  AddMeleeTags(fighter, {EntityTagUtils::TAG_PREVENT_DEATH, EntityTagUtils::MELEE_IN_ATTACK_TAG});
  return true;
}

bool MeleeUtils::StartMeleeDefense(Entity& entity, Entity& attacker) {
  const auto* ability = entity.Get<AbilitySimComponent>();
  // An entity without an ability component can still defend itself.
  if (entity.Is(&MovementSimComponent::IsMoving) || (ability && ability->IsActive())) return false;
  const EntityHandle fighter = &entity;
  auto* defense = entity.Get<MeleeDefenseSimComponent>();
  if (!defense || !defense->Defend(attacker)) return false;
  AddMeleeTags(fighter, {EntityTagUtils::MELEE_IN_DEFENSE_TAG});
  return true;
}

bool MeleeUtils::IsMeleeable(const Entity& entity) {
  return HealthSimComponent::CanFight(entity) &&
         entity.Get<CharacterComponent>()->CharacterType == CharacterType::Humanoid;
}

void MeleeUtils::OnMeleeAttackOver(const EntityHandle& entity) {
  // The tag that prevents death goes last, so a fighter that dies from its removal is no longer
  // marked as attacking.
  EndMelee(entity, {EntityTagUtils::MELEE_IN_ATTACK_TAG, EntityTagUtils::TAG_PREVENT_DEATH},
           EventId::MeleeAttackEnded);
}

void MeleeUtils::OnMeleeDefenseOver(const EntityHandle& entity) {
  EndMelee(entity, {EntityTagUtils::MELEE_IN_DEFENSE_TAG}, EventId::MeleeDefenseEnded);
}

void MeleeSimSystem::OnSystemSimTime(uint32_t dt, Entity& entity) {
  const float seconds = static_cast<float>(dt) * GameUtils::MS_TO_S;
  const EntityHandle fighter = &entity;
  if (auto* attack = fighter.Find<MeleeAttackSimComponent>()) attack->Update(seconds);
  // Looked up only after the attack's update, which may have destroyed the entity.
  if (auto* defense = fighter.Find<MeleeDefenseSimComponent>()) defense->Update(seconds);
}

}  // namespace Vantor
