#pragma once

#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "entities/entity.h"
#include "platform/math/vector.h"

namespace Vantor {

/// An object that is to be spawned on the map.
struct DynamicObjectSpawnData {
  std::string_view Uid;         // A row of the sheet `DynamicObjects`.
  std::string_view ObjectName;  // Its name in the map, or empty.
  Vector3 Position;
  Vector3 Rotation;  // Euler angles in degrees.
};

/// The battle's objects with a row in the sheet `DynamicObjects`, unlike plain scenery. Doesn't own
/// their entities.
class DynamicObjectManager {
 public:
  void AddSpawnData(DynamicObjectSpawnData data) {
    data.Uid = *texts_.emplace(data.Uid).first;
    data.ObjectName = *texts_.emplace(data.ObjectName).first;
    spawn_data_.push_back(data);
  }
  bool HasSpawnData() const { return !spawn_data_.empty(); }
  /// Removes and returns the objects to spawn, in the order in which they were added.
  std::vector<DynamicObjectSpawnData> TakeSpawnData() { return std::exchange(spawn_data_, {}); }

  void AddEntity(Entity& entity) { entities_.emplace_back(&entity); }
  void RemoveEntity(const Entity& entity) {
    std::erase_if(entities_, [&](const EntityHandle& other) { return other.Get() == &entity; });
  }
  /// Some of the entities may have been destroyed.
  const std::vector<EntityHandle>& GetEntities() const { return entities_; }

 private:
  std::set<std::string> texts_;  // Own the strings in the spawn data.
  std::vector<DynamicObjectSpawnData> spawn_data_;
  std::vector<EntityHandle> entities_;
};

}  // namespace Vantor
