#pragma once

#include <string_view>

#include "core/vantor.h"
#include "network/replication/network_sheet.h"
#include "platform/math/quaternion.h"
#include "platform/math/vector.h"
#include "platform/scenes/object.h"

namespace Pellix {
class Entity;
}

namespace Vantor {

struct DynamicObjectSpawnData;

/// The payload of `EventId::NetworkInstantiateEntity`: clients must create a replica of `Entity`.
struct NetworkInstantiateEntityData final : Object {
  NetworkInstantiateEntityData(Pellix::Entity& entity, Vantor::NetworkSheet sheet, int row,
                               std::string_view uid)
      : Entity(&entity), NetworkSheet(sheet), Row(row), Uid(uid) {}

  Pellix::Entity* Entity;
  Vantor::NetworkSheet NetworkSheet;
  /// The index of `Uid` in its sheet, or of a node among the map's nodes; 0 for other entities.
  int Row;
  std::string_view Uid;
};

/// A character to spawn, and its position.
struct CharacterSpawnData {
  std::string_view Uid;  // A row of the sheet `Characters`.
  std::string_view SpawnerUid = {};
  Vector3 Position = {};
  Quaternion Rotation = {};
  /// -1 for an AI character. `Rank`, `Level` and `Upgrades` are only for AI characters, and ignored
  /// unless `Rank` is above 0.
  int PlayerNumber = -1;
  int Rank = -1;
  int Level = -1;
  int Upgrades = -1;
  /// A row of the sheet `GroupComponentData`; if empty, the character's row names the group.
  std::string_view GroupId = {};
};

/// Spawns entities in the battle and removes them. Only works in the authoritative simulation;
/// elsewhere it does nothing, and results are null.
class SpawnManager {
 public:
  /// Nothing can be spawned before this call.
  void Initialize() { is_initialized_ = true; }

  // These functions do nothing once the mission has ended.
  Entity* SpawnCharacter(const CharacterSpawnData& data) const;
  void DespawnCharacter(Entity& entity) const;
  /// `rotation`: Euler angles in degrees. `source`: the entity that creates the object, or null.
  Entity* SpawnDynamicObject(std::string_view uid, std::string_view spawner_uid,
                             const Vector3& position, const Vector3& rotation,
                             Entity* source) const;
  void DespawnDynamicObject(Entity& entity) const;

  // For the start of a battle: the mission, and the map's objects and nodes.
  void SpawnGlobalEntities() const;
  void SpawnDynamicObjects() const;
  void SpawnMovementNodes() const;

 private:
  bool CanSpawn() const;
  bool CanSpawnInMission() const;
  static Entity& CreateDynamicObject(const DynamicObjectSpawnData& data,
                                     std::string_view spawner_uid, Entity* source);

  bool is_initialized_ = false;
};

}  // namespace Vantor
