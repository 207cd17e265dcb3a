/*
 * Steps stances and weapons in simulation time, and turns deaths, despawns and the two stance
 * transitions below into `CancelWeapon` calls on the entity of the event.
 */
#include "combat/weapons/weapon_sim_system.h"

#include "combat/health/health_sim_component.h"
#include "combat/weapons/weapon_sim_component.h"
#include "entities/movement/stance_sim_component.h"
#include "game/game_utils.h"

namespace Vantor {

void WeaponSimSystem::OnSystemRegistered() {
  using enum EventId;
  for (const EventId id : {CharacterDeathTriggered, CharacterDespawnTriggered}) {
    events_.OnSim(id, [](Entity& entity) {
      if (auto* weapon = entity.Get<WeaponSimComponent>()) weapon->CancelWeapon();
    });
  }
  // Unlike after a death, a weapon that is disabled is left alone here.
  for (const EventId id : {StanceTransitionToIdleStarted, StanceTransitionToDeflectStarted}) {
    events_.OnSim(id, [](Entity& entity) {
      auto* weapon = entity.Get<WeaponSimComponent>();
      if (weapon && weapon->IsEnabled()) weapon->CancelWeapon();
    });
  }
}

void WeaponSimSystem::OnSystemSimTime(uint32_t dt, Entity& entity) {
  if (!entity.Is(&HealthSimComponent::IsAlive)) return;
  const float seconds = static_cast<float>(dt) * GameUtils::MS_TO_S;
  const EntityHandle handle(&entity);
  // The stance goes first, so the weapon's update already sees the stance of this step.
  entity.Get<StanceSimComponent>()->Update(seconds);
  if (auto* weapon = handle.Find<WeaponSimComponent>()) weapon->Update(seconds);
}

}  // namespace Vantor
