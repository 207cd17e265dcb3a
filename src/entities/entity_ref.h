#pragma once

#include "entities/entity.h"
#include "platform/scenes/component.h"

namespace Pellix {

/// Leads from a scene object back to the entity that it belongs to.
class EntityRef final : public Component {
 public:
  explicit EntityRef(Entity* entity = nullptr) : entity_(entity) {}

  /// Null once the entity is destroyed.
  Entity* GetEntity() const { return entity_.Get(); }
  void SetEntity(Entity* entity) { entity_ = entity; }

 private:
  EntityHandle entity_;
};

}  // namespace Pellix
