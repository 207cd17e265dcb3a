/*
 * Keeps the combat timers of AI characters. Events set a timer back to 0 when a character loses
 * health or is swapped in, and the system advances the timers in each simulation step while there
 * is a battle context.
 */
#include "combat/perception/aggro.h"

#include "entities/state_hash.h"
#include "game/game_service.h"
#include "game/payloads/combat_payloads.h"

namespace Vantor {

void AIAggroComponent::SetIsInCombat(bool is_in_combat) {
  is_in_combat_ = is_in_combat;
  if (!is_in_combat) TimeInCombat = 0;
}

void AIAggroComponent::Update(uint32_t dt) {
  if (is_in_combat_) TimeInCombat += dt;
  // Set after the check above, so the first step only enters combat: with steps of 50 ms, the time
  // in combat is 0 after one step and 50 after two.
  is_in_combat_ = true;
  for (uint32_t* time : {&TimeSinceLastAttackerHit, &TimeSinceSwappedIn}) {
    // Keeps `NEVER` unchanged and stops other times before they reach it or overflow.
    if (*time < NEVER - dt) *time += dt;
  }
}

void AIAggroComponent::AddState(StateHash& hash) const {
  hash.Add(TimeSinceSwappedIn, TimeSinceLastAttackerHit, TimeInCombat, is_in_combat_);
}

void AIAggroComponent::OnDetached(Entity&) {
  TimeSinceSwappedIn = TimeSinceLastAttackerHit = NEVER;
  SetIsInCombat(false);
}

void AggroSystem::OnSystemRegistered() {
  static constexpr auto kRestart = [](const Entity* entity, uint32_t AIAggroComponent::*time) {
    if (auto* aggro = entity ? entity->Get<AIAggroComponent>() : nullptr) aggro->*time = 0;
  };
  events_.OnSim(EventId::HealthDecreased, [](const HealthModifierEventInfo& info) {
    kRestart(info.Entity, &AIAggroComponent::TimeSinceLastAttackerHit);
  });
  events_.OnSim(EventId::CharacterSwapped, [](const CharacterSwapEventInfo& swap) {
    kRestart(swap.NewEntity, &AIAggroComponent::TimeSinceSwappedIn);
  });
}

void AggroSystem::OnSystemSimTime(uint32_t dt, Entity& entity) {
  auto* aggro = entity.Get<AIAggroComponent>();
  if (aggro && GameService::GetSim().BattleContext) aggro->Update(dt);
}

}  // namespace Vantor
