#pragma once

#include <string>
#include <utility>
#include <vector>

#include "entities/entity.h"
#include "platform/math/vector.h"

namespace Vantor {

/// An object that a map wants to have when the battle begins.
struct DynamicObjectSpawnData {
  std::string Uid;         // A row of the sheet `DynamicObjects`.
  std::string ObjectName;  // In the map; empty for what scripts bring in.
  Vector3 Position;
  Vector3 Rotation;  // Euler angles in degrees.
};

/// The objects of a map that take part in the battle. It does not own their entities.
class DynamicObjectManager {
 public:
  void AddSpawnData(DynamicObjectSpawnData data) { spawn_data_.push_back(std::move(data)); }
  bool HasSpawnData() const { return !spawn_data_.empty(); }
  /// In the order of the map, for the one who spawns them.
  std::vector<DynamicObjectSpawnData> TakeSpawnData() { return std::exchange(spawn_data_, {}); }

  void AddEntity(Entity& entity) { entities_.emplace_back(&entity); }
  void RemoveEntity(const Entity& entity) {
    std::erase_if(entities_, [&](const EntityHandle& other) { return other.Get() == &entity; });
  }
  /// Some may be destroyed.
  const std::vector<EntityHandle>& GetEntities() const { return entities_; }

 private:
  std::vector<DynamicObjectSpawnData> spawn_data_;
  std::vector<EntityHandle> entities_;
};

}  // namespace Vantor
