#pragma once

#include <string>

#include "entities/component_base.h"
#include "entities/entity.h"

namespace Vantor {

/// Where an object of the map comes from that can be damaged or used.
struct DynamicObjectInfo {
  std::string DynamicObjectUid;  // A row of the sheet `DynamicObjects`.
  std::string SpawnerUid;
  EntityHandle SourceSpawner;
};

class DynamicObjectComponent final : public CustomComponent<DynamicObjectComponent>,
                                     public DynamicObjectInfo {
 public:
  /// Tells the client's observers that the object has begun there.
  void StartClient() const;

 private:
  void AddState(StateHash& hash) const override;
  void OnDetached(Entity&) override {
    DynamicObjectUid.clear();
    SpawnerUid.clear();
    SourceSpawner = {};
  }
};

}  // namespace Vantor
