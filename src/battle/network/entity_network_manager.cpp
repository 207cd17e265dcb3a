/*
 * Creates and removes the entities that a battle's peers share, and resolves the ids by which
 * peers name them. `GetBlueprint` turns an asset id into a sheet, a row and, for characters and
 * dynamic objects, a name. `Instantiate` picks the loader by the blueprint's sheet, then adds the
 * network behaviors. It and `Destroy` first enter the server's or the client's simulation, because
 * the calls after that act on the current one.
 */
#include "battle/network/entity_network_manager.h"

#include "battle/flow/battle_sim.h"
#include "content/content_database.h"
#include "content/schema/sheet_id.h"
#include "entities/entity_asset_manager.h"
#include "entities/map/sim_map.h"
#include "game/game_service.h"
#include "loaders/character_sim_loader.h"
#include "loaders/dynamic_object_sim_loader.h"
#include "loaders/mission_loader.h"
#include "loaders/movement_node_sim_loader.h"
#include "network/behaviors/behavior_sets.h"

namespace Vantor {

Entity* EntityNetworkManager::Instantiate(bool on_server, const NetworkBlueprint& blueprint,
                                          const Vector3& position, const Quaternion& rotation) {
  const SimScope scope(on_server);
  Entity& entity = Service::GetAssetManager().CreateEntity();
  switch (blueprint.Sheet) {
    case NetworkSheet::Character:
      CharacterSimLoader::SetUpCharacter(entity, blueprint.Name, position, rotation);
      break;
    case NetworkSheet::Player:
      PlayerManagerLoader::SetUpPlayerManager(entity, /*has_auto_revive=*/true);
      break;
    case NetworkSheet::Mission:
      MissionLoader::SetUpMission(entity);
      break;
    case NetworkSheet::MovementNode:
      MovementNodeSimLoader::SetUpMovementNode(
          entity, *NodeNetworkManager::GetCurrent()->GetNodePoints()[blueprint.RowId]);
      // The row is used as an index without a check here. `GetBlueprint` has checked it for ids it
      // resolved; whoever fills in a blueprint by hand must do the same.
      break;
    case NetworkSheet::DynamicObject:
      DynamicObjectSimLoader::SetUpDynamicObject(
          entity, {blueprint.Name, "", position, rotation.ToEuler()});
      // `Destroy` takes the entity out of this manager again before it destroys it.
      GameService::GetSim().Map->GetDynamicObjectManager().AddEntity(entity);
      break;
    case NetworkSheet::Invalid:
      break;
  }
  AddNetworkBehaviors(entity, blueprint.Sheet, static_cast<int>(blueprint.RowId));
  return &entity;
}

void EntityNetworkManager::Destroy(bool on_server, Entity& entity) {
  const SimScope scope(on_server);
  GameService::GetSim().Map->GetDynamicObjectManager().RemoveEntity(entity);
  BattleSim::DestroyEntity(entity);
}

std::optional<NetworkBlueprint> EntityNetworkManager::GetBlueprint(const NetworkHash& asset_id) {
  const NetworkBlueprint nameless = {static_cast<NetworkSheet>(asset_id.I0), asset_id.I1, ""};
  const auto find_name = [&](SheetIndex sheet) -> std::optional<NetworkBlueprint> {
    for (const Row& row : Service::GetContentDatabase().GetRows(sheet)) {
      // Compares the row's order, not its place in the list: an `I1` of 7 finds the row whose
      // order is 7, even if it comes third. Without such a row, there is no blueprint.
      if (row.GetOrder() != static_cast<int>(asset_id.I1)) continue;
      return NetworkBlueprint{nameless.Sheet, nameless.RowId, std::string(row.GetUid())};
    }
    return std::nullopt;
  };
  switch (nameless.Sheet) {
    case NetworkSheet::Character:
      return find_name(SheetId::Characters);
    case NetworkSheet::DynamicObject:
      return find_name(SheetId::DynamicObjects);
    case NetworkSheet::MovementNode: {
      const NodeNetworkManager* nodes = NodeNetworkManager::GetCurrent();
      // With 5 node points, rows 0 to 4 are valid and 5 is refused.
      if (!nodes || asset_id.I1 >= nodes->GetNodePoints().size()) return std::nullopt;
      return nameless;
    }
    case NetworkSheet::Player:
    case NetworkSheet::Mission:
      return nameless;
    default:
      return std::nullopt;
  }
}

}  // namespace Vantor
