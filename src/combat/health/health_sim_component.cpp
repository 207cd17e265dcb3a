/*
 * Changes an entity's health within its limits and keeps the death flag in step with it. Health
 * changes go through SetCurrentHealth, which notices the step from zero or less to a positive
 * value, clears the flag and calls OnHealthReturned. SetHealth turns a wanted value into damage or
 * healing, so that the character's own rules apply. For characters, normal damage and healing
 * change the number only in the authoritative simulation, while the events are sent in the others
 * too.
 */
#include "combat/health/health_sim_component.h"

#include <algorithm>

#include "combat/health/formula_evaluator.h"
#include "combat/health/rounding.h"
#include "combat/limbs/character_body.h"
#include "core/logging/debug.h"
#include "entities/characters/character_component.h"
#include "entities/characters/entity_tag_utils.h"
#include "entities/state_hash.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "network/replication/network_utils.h"
#include "shared_support/integers.h"

namespace Vantor {

namespace Integers = Portway::SharedUtils;

void HealthSimComponent::ComputeMaxHealth() {
  state_.MaxHealth = GameService::Get().FormulaEvaluator->EvaluateFormula(
      state_.MaxHealthFormula, {.Source = GetAttachedEntity()->GetInstanceId()});
}

void HealthSimComponent::SetCurrentHealth(int health) {
  // Must be worked out before the assignment. -20 to 500 is a return; 400 to 500 and -20 to 0 are
  // not.
  const bool has_returned = state_.CurrentHealth <= 0 && health > 0;
  state_.CurrentHealth = health;
  if (!has_returned) return;
  // HealthSimSystem sends a death event only while this flag is false, so the next death would
  // otherwise be silent.
  state_.WasDeathEventTriggered = false;
  OnHealthReturned();
}

float HealthSimComponent::GetPercentHealth() const {
  if (state_.MaxHealth < 1) return 0;
  return static_cast<float>(state_.CurrentHealth) / static_cast<float>(state_.MaxHealth);
}

void HealthSimComponent::SetPercentHealth(float part) {
  SetCurrentHealth(RoundToPoints(static_cast<float>(state_.MaxHealth) * part));
}

void HealthSimComponent::SetHealth(int health, bool revive) {
  if (IsDead() && !revive) return;
  // With a maximum of 1000, 5000 becomes 1000 and -5 becomes 0.
  const int wanted = std::max(std::min(health, state_.MaxHealth), 0);
  // Very negative health could overflow an int here, hence the 64 bits. As `wanted` is at least 0,
  // `change` can't go below -INT_MAX, and negating it can't overflow.
  const int change = Integers::Saturate(int64_t{wanted} - state_.CurrentHealth);
  if (change < 0) {
    // The minimum still applies: from 400 to 5 is 395 damage, but a minimum of 10 stops it at 10.
    ApplyDamage(-change, HealthModifierType::ScriptDamage);
  } else {
    Heal(change, HealthModifierType::ScriptHeal, revive);
  }
}

void HealthSimComponent::SetMinimumHealth(int health) {
  if (health > state_.MaxHealth) {
    Debug::LogError(
        "[HealthSimComponent] - Minimum health value must be lower than or equal to maximum "
        "health.");
    return;
  }
  state_.MinHealth = health;
}

void HealthSimComponent::SetInvulnerable(bool is_invulnerable) {
  state_.IsInvulnerable = is_invulnerable;
  // A leftover time would let Update end an invulnerability that is meant to have no limit.
  state_.InvulnerabilityTimer = 0;
}

void HealthSimComponent::SetTimedInvulnerability(float seconds) {
  state_.IsInvulnerable = true;
  state_.InvulnerabilityTimer = seconds;
}

void HealthSimComponent::Update(float dt) {
  if (!state_.IsInvulnerable || state_.InvulnerabilityTimer <= 0) return;
  state_.InvulnerabilityTimer -= dt;
  if (state_.InvulnerabilityTimer <= 0) SetInvulnerable(false);
}

bool HealthSimComponent::StopAtFloor(int damage) {
  // The comparison is strict: with a minimum of 10, 90 damage to 100 health is not stopped, but 95
  // is.
  const bool is_stopped =
      state_.MinHealth >= 1 && int64_t{state_.CurrentHealth} - damage < state_.MinHealth;
  if (is_stopped) SetCurrentHealth(state_.MinHealth);
  return is_stopped;
}

int HealthSimComponent::GetHealed(int amount) const {
  return std::min(Integers::AddSaturated(state_.CurrentHealth, amount), state_.MaxHealth);
}

bool HealthSimComponent::CanFight(const Entity& entity) {
  return entity.Is(&CharacterComponent::IsActive) && entity.Is(&HealthSimComponent::IsAlive);
}

void HealthSimComponent::Revive() {
  SetCurrentHealth(GetMaxHealth());
  // SetCurrentHealth clears the flag only when the health returns from zero or less; this covers
  // the other cases.
  SetWasDeathEventTriggered(false);
  SendEvent(EventId::EntityRevived);
}

bool HealthSimComponent::IsDeathPrevented() const {
  return IsAttached() &&
         EntityTagUtils::HasTag(*GetAttachedEntity(), EntityTagUtils::TAG_PREVENT_DEATH);
}

void HealthSimComponent::AddState(StateHash& hash) const {
  hash.Add(state_.CurrentHealth, state_.MaxHealth, state_.MinHealth, state_.IsInvulnerable,
           state_.InvulnerabilityTimer, state_.WasDeathEventTriggered);
}

int CharacterHealthSimComponent::ApplyDamage(int amount, HealthModifierType type) {
  if (amount < 1 || IsInvulnerable()) return 0;
  Entity& entity = *GetAttachedEntity();
  const bool is_stopped = StopAtFloor(amount);
  if (!is_stopped && NetworkUtils::IsAuthoritativeSim()) {
    // The health isn't cut off at 0: 50 damage to 30 leaves -20.
    SetCurrentHealth(Integers::AddSaturated(GetCurrentHealth(), -amount));
  }
  if (GetCurrentHealth() <= 0) CharacterBody::EnableCharacterColliders(entity, false);
  SendSimEvent(EventId::HealthDecreased, HealthModifierEventInfo(&entity, type));
  return is_stopped ? 0 : amount;
}

void CharacterHealthSimComponent::Heal(int amount, HealthModifierType type, bool revive) {
  if (amount == 0 || (GetCurrentHealth() <= 0 && !revive)) return;
  if (amount < 0) {
    Debug::LogError("[CharacterHealthSimComponent::Heal] Heal amount can not be negative.");
    return;
  }
  if (NetworkUtils::IsAuthoritativeSim()) {
    // GetHealed never exceeds the maximum, so health already above it would drop: 1200 of 1000
    // healed by 50 would give 1000. The larger value keeps 1200.
    SetCurrentHealth(std::max(GetHealed(amount), GetCurrentHealth()));
  }
  SendSimEvent(EventId::HealthIncreased, HealthModifierEventInfo(GetAttachedEntity(), type));
}

EventId CharacterHealthSimComponent::GetDeathEvent() const {
  return EventId::CharacterDeathTriggered;
}

void CharacterHealthSimComponent::OnHealthReturned() {
  // A benched character's colliders are enabled later, when it comes into play.
  if (GetAttachedEntity()->Is(&CharacterComponent::IsActive)) {
    CharacterBody::EnableCharacterColliders(*GetAttachedEntity(), true);
  }
}

}  // namespace Vantor
