#include "combat/entity_utils.h"

#include "combat/health/health_sim_component.h"
#include "combat/melee/melee_attack_sim_component.h"
#include "combat/melee/melee_defense_sim_component.h"
#include "combat/weapons/weapon_sim_component.h"
#include "core/host/service.h"
#include "core/host/view.h"
#include "core/logging/debug.h"
#include "entities/asset_components.h"
#include "entities/characters/character_component.h"
#include "entities/characters/dynamic_object_component.h"
#include "entities/characters/model_locator_component.h"
#include "entities/entity_ref.h"
#include "entities/movement/cover_user_component.h"
#include "entities/movement/movement_sim_component.h"
#include "entities/movement/movement_view_component.h"
#include "entities/movement/stance_sim_component.h"
#include "entities/nodes/node_movement_component.h"
#include "entities/nodes/node_network.h"
#include "entities/system_manager.h"
#include "entities/zones/interactables.h"
#include "match/battle_context.h"

namespace Vantor {

Entity* EntityUtils::GetEntity(InstanceId id) { return BattleContext::FindEntity(id); }

Entity* EntityUtils::TraceRootSourceEntity(Entity* entity) {
  while (const auto* object = entity ? entity->Get<DynamicObjectComponent>() : nullptr) {
    if (object->SourceSpawner.GetInstanceId().IsEmpty()) break;
    entity = object->SourceSpawner.Get();
  }
  return IsBattleEntity(entity) ? entity : nullptr;
}

Entity* EntityUtils::GetEntity(const Ref<SceneObject>& object) {
  return EntityRef::FindOwner(object);
}

Ref<SceneObject> EntityUtils::GetEntitySceneObject(const Entity& entity) {
  return PrimaryAssetComponent::FindObject(entity);
}

ModelLocatorComponent* EntityUtils::GetEntityLocators(const Entity& entity) {
  return entity.Get<ModelLocatorComponent>();
}

void EntityUtils::AddToSimSystem(SystemId id, Entity& entity) {
  Service::GetSim().GetSimSystems().AddEntity(id, entity);
}

void EntityUtils::RemoveFromSimSystem(SystemId id, Entity& entity) {
  Service::GetSim().GetSimSystems().RemoveEntity(id, entity);
}

void EntityUtils::AddToViewSystem(SystemId id, Entity& entity) {
  Service::GetView().GetViewSystems().AddEntity(id, entity);
}

void EntityUtils::RemoveFromViewSystem(SystemId id, Entity& entity) {
  Service::GetView().GetViewSystems().RemoveEntity(id, entity);
}

void EntityUtils::AddToTrueSystem(SystemId id, Entity& entity) {
  Service::GetTrueSystems().AddEntity(id, entity);
}

void EntityUtils::RemoveFromTrueSystem(SystemId id, Entity& entity) {
  Service::GetTrueSystems().RemoveEntity(id, entity);
}

void EntityUtils::ReviveEntity(Entity* entity) {
  auto* health = entity ? entity->Get<HealthSimComponent>() : nullptr;
  if (!health) {
    Debug::LogErrorFormat("Unable to revive entity - no health component! {0}",
                          entity ? entity->ToText() : "");
    return;
  }
  health->Revive();
}

bool EntityUtils::IsInteractableAvailable(const Entity& entity) {
  const auto* interactable = entity.Get<InteractableSimComponent>();
  const Interaction* current = interactable ? interactable->GetCurrent() : nullptr;
  return current && current->IsAvailable();
}

bool EntityUtils::IsInMelee(const Entity& entity) {
  return entity.Is(&MeleeAttackSimComponent::IsInMeleeAttack) ||
         entity.Is(&MeleeDefenseSimComponent::IsInMeleeDefense);
}

bool EntityUtils::IsInCover(const Entity& entity) {
  return entity.Is(&CoverUserComponent::IsInCover);
}

bool EntityUtils::IsOnStandingCoverNode(const Entity& entity) {
  const auto* movement = entity.Get<NodeMovementComponent>();
  const NodePoint* spot = movement ? movement->GetNodeDestinationSpot() : nullptr;
  return spot && spot->Type == NodePointType::CoverStanding &&
         IsEnabled<CoverUserComponent>(entity);
}

bool EntityUtils::CanUseCover(const Entity& entity) {
  return entity.Is(&CharacterComponent::CanUseCover);
}

bool EntityUtils::IsAttacking(const Entity& entity) {
  return entity.Is(&WeaponSimComponent::IsAttacking);
}

bool EntityUtils::IsInIdleMode(const Entity& entity) {
  return entity.Is(&StanceSimComponent::IsIdle);
}

bool EntityUtils::IsInReadyMode(const Entity& entity) {
  return entity.Is(&StanceSimComponent::IsReady);
}

bool EntityUtils::IsInDeflectMode(const Entity& entity) {
  return entity.Is(&StanceSimComponent::IsDeflecting);
}

bool EntityUtils::IsMoving(const Entity& entity) {
  return entity.Is(&MovementSimComponent::IsMoving);
}

bool EntityUtils::IsEntityMoving(const Entity& entity) {
  const auto* movement = entity.Get<MovementViewComponent>();
  const auto* sim = entity.Get<MovementSimComponent>();
  return movement && sim && movement->IsMoving(*sim);
}

}  // namespace Vantor
