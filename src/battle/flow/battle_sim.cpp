#include "battle/flow/battle_sim.h"

#include "ai/behavior_trees/behavior_tree_loader.h"
#include "ai/nodes/decision_manager.h"
#include "battle/battle_sim_systems.h"
#include "battle/network/network_feature.h"
#include "combat/buffs/buff_controller.h"
#include "combat/destructibles/damageable_sim_component.h"
#include "combat/entity_utils.h"
#include "combat/projectiles/projectile_manager.h"
#include "combat/projectiles/projectile_protection.h"
#include "combat/timelines/timeline_sim_manager.h"
#include "core/logging/debug.h"
#include "entities/characters/character_component.h"
#include "entities/characters/dynamic_object_component.h"
#include "entities/entity_asset_manager.h"
#include "entities/entity_create_info.h"
#include "entities/map/sim_map.h"
#include "entities/nodes/node_point_component.h"
#include "entities/system_manager.h"
#include "game/game_service.h"
#include "loaders/character_sim_loader.h"
#include "loaders/dynamic_object_sim_loader.h"
#include "loaders/mission_loader.h"
#include "loaders/movement_node_sim_loader.h"
#include "loaders/projectile_sim_loader.h"
#include "match/battle_context.h"
#include "match/battle_network_context.h"
#include "match/mission_component.h"
#include "network/replication/network_component.h"
#include "network/replication/network_manager.h"
#include "network/replication/network_server.h"
#include "presentation/timelines/action_factory.h"
#include "script/script_component.h"
#include "script/script_sim_loader.h"
#include "teams/character_utils.h"
#include "teams/player_manager_component.h"

namespace Vantor {

BattleSim::BattleSim(int players) {
  GameSim& sim = GameService::GetSim();
  cleanup_ = Subscription([this, &sim] {
    systems_.reset();
    sim.Clear();
  });
  sim.BattleContext.Create();
  sim.BattleNetworkContext.Create();
  sim.BuffController.Create();
  sim.TimelineManager.Create();
  sim.TimelineSimObserver.Create();
  sim.BehaviorLoader.Create();
  sim.ProjectileLoader.Create();
  sim.ScriptLoader.Create();
  sim.DecisionManager.Create();
  sim.ProjectileProtectionController.Create();
  sim.DamageableController.Create();
  systems_ = std::make_unique<BattleSimSystems>(players);

  events_.OnSim(EventId::CharacterCreated,
                [this](const EntityCreateInfo& info) { characters_.emplace_back(info.Entity); });
  events_.OnSim(EventId::CharacterReadiedForAuthoritativeDestroy, [](Entity& entity) {
    // A player's dead heroes stay: they may be revived, and count in the results.
    if (!CharacterUtils::IsPlayer(entity)) DestroyEntity(entity);
  });
  if (sim.IsClient()) {
    events_.OnSim(EventId::CharacterClientStarted, OnCharacterStartClient);
    events_.OnSim(EventId::DynamicObjectClientStarted, OnDynamicObjectStartClient);
  }
}

BattleSim::~BattleSim() = default;

void BattleSim::StartScripts() { systems_->StartScripts(); }

void BattleSim::OnCharacterStartClient(Entity& entity) {
  const auto* character = entity.Get<CharacterComponent>();
  if (!character) {
    return Debug::LogErrorFormat("[OnCharacterStartClient] Not a character: {0}", entity);
  }
  CharacterSimLoader::FinishSetupCharacter(entity, character->IsPlayer());
}

void BattleSim::OnDynamicObjectStartClient(Entity& entity) {
  if (!entity.Has<DynamicObjectComponent>()) {
    return Debug::LogErrorFormat("[OnDynamicObjectStartClient] Not a dynamic object: {0}", entity);
  }
  DynamicObjectSimLoader::FinishSetupDynamicObject(entity);
}

void BattleSim::TearDownBattleComponents(Entity& entity) {
  const EntityHandle handle(&entity);
  if (handle.Find<PlayerManagerComponent>()) PlayerManagerLoader::TearDownPlayerManager(entity);
  if (handle.Find<CharacterComponent>()) CharacterSimLoader::TearDownCharacter(entity);
  if (handle.Find<ScriptComponent>()) GameService::GetSim().ScriptLoader->TearDownScript(entity);
  if (handle.Find<NodePointComponent>()) MovementNodeSimLoader::TearDownMovementNode(entity);
  if (handle.Find<DynamicObjectComponent>()) DynamicObjectSimLoader::TearDownDynamicObject(entity);
  if (handle.Find<MissionComponent>()) MissionLoader::TearDownMission(entity);
}

void BattleSim::DestroyEntity(Entity& entity) {
  const EntityHandle handle(&entity);
  const bool is_character = entity.Has<CharacterComponent>();
  const NetworkManager* network = NetworkManager::GetCurrent();
  if (network && network->GetServer()) network->GetServer()->UnSpawn(entity);
  if (const Ref<SceneObject> model = EntityUtils::GetEntitySceneObject(entity)) {
    model->SetActive(false);
  }
  NetworkFeature::Unload(entity);
  TearDownBattleComponents(entity);
  if (handle) EntityUtils::RemoveFromSimSystem(SystemId::NetworkSim, entity);
  if (handle) EntityUtils::RemoveFromTrueSystem(SystemId::NetworkTrue, entity);
  if (handle) entity.Detach<NetworkComponent>();
  if (!is_character && handle) Service::GetAssetManager().DestroyEntity(entity);
}

void BattleSim::DestroyEntities() {
  GameSim& sim = GameService::GetSim();
  GameService::Get().ProjectileManager->UnloadAll();
  // Stops all scripts first, so that they don't react to the removal of entities.
  sim.GetSimSystems().GetSimSystem(SystemId::ScriptSim)->PeekEntities([&](Entity& entity) {
    sim.ScriptLoader->StopAllScripts(entity);
  });

  sim.BattleContext->Unload(DestroyEntity);
  sim.BattleNetworkContext->Unload();
  std::vector<EntityHandle> others;
  for (const EntityHandle& character : characters_) {
    // Despawned characters are no longer in the context, but may not have been torn down yet.
    if (character.Find<CharacterComponent>()) others.push_back(character);
  }
  if (sim.Map) {
    const auto& objects = sim.Map->GetDynamicObjectManager().GetEntities();
    others.insert(others.end(), objects.begin(), objects.end());
    const NodeNetworkManager& nodes = sim.Map->GetNodeNetworkManager();
    for (const NodePoint* point : nodes.GetNodePoints()) {
      others.emplace_back(nodes.GetNodeEntity(*point));
    }
  }
  others.push_back(sim.BattleContext->MissionEntity);
  for (const EntityHandle& entity : others) {
    if (entity) DestroyEntity(*entity.Get());
  }

  for (const EntityHandle& character : std::exchange(characters_, {})) {
    if (character) Service::GetAssetManager().DestroyEntity(*character.Get());
  }
}

}  // namespace Vantor
