#pragma once

#include "entities/zones/map_colliders.h"

namespace Vantor {

/// What both simulations share of the map on which they play. There is one for the whole run.
class SharedMap {
 public:
  ColliderManager& GetColliderManager() { return colliders_; }

  bool IsLoaded() const { return is_loaded_; }
  void OnMapLoaded() { is_loaded_ = true; }
  void UnloadSharedMap() {
    colliders_.Clear();
    is_loaded_ = false;
  }

 private:
  ColliderManager colliders_;
  bool is_loaded_ = false;
};

}  // namespace Vantor
