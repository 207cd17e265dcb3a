#include "loaders/spawn_manager.h"

#include "content/content_database.h"
#include "content/schema/sheet_id.h"
#include "entities/characters/character_component.h"
#include "entities/characters/dynamic_object_component.h"
#include "entities/characters/group_component.h"
#include "entities/entity_asset_manager.h"
#include "entities/map/sim_map.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "loaders/character_sim_loader.h"
#include "loaders/dynamic_object_sim_loader.h"
#include "loaders/mission_loader.h"
#include "loaders/movement_node_sim_loader.h"
#include "match/mission_component.h"
#include "network/replication/network_utils.h"
#include "teams/character_utils.h"

namespace Vantor {

static void Announce(Entity& entity, NetworkSheet sheet, int row, std::string_view uid) {
  SendSimEvent(EventId::NetworkInstantiateEntity,
               NetworkInstantiateEntityData(entity, sheet, row, uid));
}

bool SpawnManager::CanSpawn() const {
  return is_initialized_ && NetworkUtils::IsAuthoritativeSim() && GameService::GetSim().Map;
}

bool SpawnManager::CanSpawnInMission() const {
  const MissionComponent* mission = MissionComponent::GetCurrent();
  return CanSpawn() && !(mission && mission->HasEnded);
}

Entity* SpawnManager::SpawnCharacter(const CharacterSpawnData& data) const {
  if (!CanSpawnInMission()) return nullptr;
  Entity& entity = Service::GetAssetManager().CreateEntity();
  CharacterSimLoader::SetUpCharacter(entity, data.Uid, data.Position, data.Rotation);
  auto& character = *entity.Get<CharacterComponent>();
  character.PlayerNumber = data.PlayerNumber;
  character.SpawnerUid = data.SpawnerUid;
  if (!data.GroupId.empty()) entity.GetOrAttach<GroupComponent>().Set(data.GroupId);
  const bool is_player = data.PlayerNumber >= 0;
  if (!is_player && data.Rank > 0) {
    CharacterUtils::SetCharacterRankLevelUpgrades(entity, data.Rank, data.Level, data.Upgrades);
  }
  Announce(entity, NetworkSheet::Character, NetworkUtils::GetRowId(SheetId::Characters, data.Uid),
           data.Uid);
  CharacterSimLoader::FinishSetupCharacter(entity, is_player);
  return &entity;
}

void SpawnManager::DespawnCharacter(Entity& entity) const {
  if (CanSpawnInMission()) SendSimEvent(EventId::CharacterDespawnTriggered, entity);
}

Entity* SpawnManager::SpawnDynamicObject(std::string_view uid, std::string_view spawner_uid,
                                         const Vector3& position, const Vector3& rotation,
                                         Entity* source) const {
  if (!CanSpawnInMission()) return nullptr;
  return &CreateDynamicObject({uid, "", position, rotation}, spawner_uid, source);
}

void SpawnManager::DespawnDynamicObject(Entity& entity) const {
  if (!CanSpawnInMission()) return;
  GameService::GetSim().Map->GetDynamicObjectManager().RemoveEntity(entity);
  SendSimEvent(EventId::CharacterReadiedForAuthoritativeDestroy, entity);
}

Entity& SpawnManager::CreateDynamicObject(const DynamicObjectSpawnData& data,
                                          std::string_view spawner_uid, Entity* source) {
  Entity& entity = Service::GetAssetManager().CreateEntity();
  DynamicObjectSimLoader::SetUpDynamicObject(entity, data);
  // A script may have removed the object during `DynamicObjectCreated`.
  if (!entity.Has<DynamicObjectComponent>()) return entity;
  auto& object = *entity.Get<DynamicObjectComponent>();
  object.SpawnerUid = spawner_uid;
  object.SourceSpawner = source;
  Announce(entity, NetworkSheet::DynamicObject,
           NetworkUtils::GetRowId(SheetId::DynamicObjects, data.Uid), data.Uid);
  GameService::GetSim().Map->GetDynamicObjectManager().AddEntity(entity);
  DynamicObjectSimLoader::FinishSetupDynamicObject(entity);
  return entity;
}

void SpawnManager::SpawnGlobalEntities() const {
  if (!CanSpawn()) return;
  Entity& entity = Service::GetAssetManager().CreateEntity();
  MissionLoader::SetUpMission(entity);
  Announce(entity, NetworkSheet::Mission, 0, "");
}

void SpawnManager::SpawnDynamicObjects() const {
  if (!CanSpawn()) return;
  for (const auto& data : GameService::GetSim().Map->GetDynamicObjectManager().TakeSpawnData()) {
    CreateDynamicObject(data, "", nullptr);
  }
}

void SpawnManager::SpawnMovementNodes() const {
  if (!CanSpawn()) return;
  for (NodePoint* point : GameService::GetSim().Map->GetNodeNetworkManager().GetNodePoints()) {
    Entity& entity = Service::GetAssetManager().CreateEntity();
    MovementNodeSimLoader::SetUpMovementNode(entity, *point);
    Announce(entity, NetworkSheet::MovementNode, static_cast<int>(point->Index), point->Id);
  }
}

}  // namespace Vantor
