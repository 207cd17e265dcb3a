#pragma once

#include <string>

#include "entities/component_base.h"
#include "entities/entity.h"

namespace Vantor {

/// An object's row of content, and the script node and the entity that spawned it.
struct DynamicObjectInfo {
  std::string DynamicObjectUid;  // A row of the sheet `DynamicObjects`.
  std::string SpawnerUid;
  EntityHandle SourceSpawner;
};

class DynamicObjectComponent final : public CustomComponent<DynamicObjectComponent>,
                                     public DynamicObjectInfo {
 private:
  void AddState(StateHash& hash) const override;
  void OnDetached(Entity&) override {
    DynamicObjectUid.clear();
    SpawnerUid.clear();
    SourceSpawner = {};
  }
};

}  // namespace Vantor
