#pragma once

#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "entities/entity.h"
#include "platform/math/vector.h"

namespace Vantor {

/// An object that a map wants to have when the battle begins.
struct DynamicObjectSpawnData {
  std::string_view Uid;         // A row of the sheet `DynamicObjects`.
  std::string_view ObjectName;  // In the map; empty if a script spawns it.
  Vector3 Position;
  Vector3 Rotation;  // Euler angles in degrees.
};

/// The objects of a map that take part in the battle. It does not own their entities.
class DynamicObjectManager {
 public:
  void AddSpawnData(DynamicObjectSpawnData data) {
    data.Uid = *texts_.emplace(data.Uid).first;
    data.ObjectName = *texts_.emplace(data.ObjectName).first;
    spawn_data_.push_back(data);
  }
  bool HasSpawnData() const { return !spawn_data_.empty(); }
  /// In the order of the map, for spawning them.
  std::vector<DynamicObjectSpawnData> TakeSpawnData() { return std::exchange(spawn_data_, {}); }

  void AddEntity(Entity& entity) { entities_.emplace_back(&entity); }
  void RemoveEntity(const Entity& entity) {
    std::erase_if(entities_, [&](const EntityHandle& other) { return other.Get() == &entity; });
  }
  /// Some may be destroyed.
  const std::vector<EntityHandle>& GetEntities() const { return entities_; }

 private:
  std::set<std::string> texts_;  // Of the data.
  std::vector<DynamicObjectSpawnData> spawn_data_;
  std::vector<EntityHandle> entities_;
};

}  // namespace Vantor
