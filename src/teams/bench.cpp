#include "teams/bench.h"

#include "combat/limbs/character_body.h"
#include "combat/perception/ai_systems.h"
#include "combat/perception/ai_targeting_component.h"
#include "combat/weapons/weapon_sim_component.h"
#include "entities/characters/character_component.h"
#include "entities/movement/stance_sim_component.h"
#include "entities/nodes/node_movement_component.h"
#include "entities/system_manager.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "match/battle_context.h"
#include "script/script_sim_loader.h"

namespace Vantor {
namespace {

// The systems that update only active characters, not benched ones. The systems that run the
// characters' AI are listed in `kAISystems`.
constexpr SystemId kSystemsInPlay[] = {SystemId::MovementSim, SystemId::NodeMovement,
                                       SystemId::RotationSim, SystemId::TriggerZoneSim,
                                       SystemId::Vision,      SystemId::ArenaTargetingSim,
                                       SystemId::MeleeSim,    SystemId::InteractableSim};

/// Adds the entity to all given systems that don't contain it yet.
void JoinSystems(const EntityHandle& entity, std::span<const SystemId> ids) {
  for (const SystemId id : ids) {
    SimSystem* system = Service::GetSim().GetSimSystems().GetSimSystem(id);
    if (system && entity && !system->ContainsEntity(*entity.Get())) {
      system->AddEntity(*entity.Get());
    }
  }
}

void LeaveSystems(const EntityHandle& entity, std::span<const SystemId> ids) {
  for (const SystemId id : ids) {
    if (entity) Service::GetSim().GetSimSystems().RemoveEntity(id, *entity.Get());
  }
}

}  // namespace

void Bench::ActivateCharacter(Entity& entity) {
  if (auto* character = entity.Get<CharacterComponent>()) character->SetActive(true);
  CharacterBody::EnableCharacterColliders(entity, true);
  const EntityHandle handle(&entity);
  JoinSystems(handle, kSystemsInPlay);
  if (handle.Find<AITargetingComponent>()) JoinSystems(handle, kAISystems);
  if (handle) SendSimEvent(EventId::CharacterActivated, entity);
}

void Bench::DeactivateCharacter(Entity& entity) {
  if (auto* character = entity.Get<CharacterComponent>()) character->SetActive(false);
  CharacterBody::EnableCharacterColliders(entity, false);
  const EntityHandle handle(&entity);
  LeaveSystems(handle, kSystemsInPlay);
  LeaveSystems(handle, kAISystems);
  if (auto* nodes = handle.Find<NodeMovementComponent>()) nodes->SetSpot(nullptr);
  if (auto* weapon = handle.Find<WeaponSimComponent>()) weapon->CancelWeapon();
  if (auto* weapon = handle.Find<WeaponSimComponent>()) weapon->OnWeaponReleased();
  if (auto* stance = handle.Find<StanceSimComponent>()) stance->TransitionToIdle();
  if (handle) SendSimEvent(EventId::CharacterDeactivated, entity);
}

void Bench::DespawnCharacter(Entity& entity) {
  auto* character = entity.Get<CharacterComponent>();
  if (!character || character->IsForcedDespawn()) return;
  character->SetForcedDespawn();
  const EntityHandle handle(&entity);
  DeactivateCharacter(entity);
  if (!handle) return;
  const GameSim& sim = GameService::GetSim();
  if (sim.BattleContext) sim.BattleContext->RemoveCharacter(entity);
  if (sim.ScriptLoader) sim.ScriptLoader->StopAllScripts(entity);
}

}  // namespace Vantor
