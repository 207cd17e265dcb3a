#pragma once

#include <memory>
#include <optional>

#include "entities/navigation/nav_colliders.h"
#include "entities/zones/map_colliders.h"

namespace Vantor {

/// The part of the map that both simulations share. The same object serves all battles.
class SharedMap {
 public:
  ColliderManager& GetColliderManager() { return colliders_; }

  /// Null for a map without a mesh.
  const NavigationMesh* GetNavMesh() const { return nav_mesh_ ? &nav_mesh_->GetMesh() : nullptr; }
  void SetNavMesh(std::unique_ptr<const NavigationMesh> mesh) {
    nav_mesh_.emplace(std::move(mesh));
  }

  bool IsLoaded() const { return is_loaded_; }
  void OnMapLoaded() { is_loaded_ = true; }
  void UnloadSharedMap() {
    nav_mesh_.reset();
    colliders_.Clear();
    is_loaded_ = false;
  }

 private:
  ColliderManager colliders_;
  std::optional<NavColliders> nav_mesh_;
  bool is_loaded_ = false;
};

}  // namespace Vantor
