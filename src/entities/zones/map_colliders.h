#pragma once

#include <vector>

#include "entities/entity.h"

namespace Vantor {

/// The entities of a map's walls and floors, shared by the client's and the server's simulation.
class ColliderManager {
 public:
  ColliderManager() = default;
  ColliderManager(const ColliderManager&) = delete;
  ColliderManager& operator=(const ColliderManager&) = delete;
  ~ColliderManager() { Clear(); }

  void Add(Entity& entity) { entities_.emplace_back(&entity); }
  /// Destroys the entities.
  void Clear();

 private:
  std::vector<EntityHandle> entities_;
};

}  // namespace Vantor
