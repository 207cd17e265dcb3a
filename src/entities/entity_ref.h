#pragma once

#include "entities/entity.h"
#include "platform/scenes/component.h"
#include "platform/scenes/scene_object.h"

namespace Pellix {

/// Leads from a scene object back to the entity that it belongs to.
class EntityRef final : public Component {
 public:
  explicit EntityRef(Entity* entity = nullptr) : entity_(entity) {}

  /// The entity of the nearest `EntityRef`, from the object upward; null if there is none.
  static Entity* FindOwner(const Ref<SceneObject>& object) {
    const Ref<EntityRef> owner = object ? object->GetUpward<EntityRef>() : nullptr;
    return owner ? owner->GetEntity() : nullptr;
  }

  /// Null once the entity is destroyed.
  Entity* GetEntity() const { return entity_.Get(); }
  void SetEntity(Entity* entity) { entity_ = entity; }

 private:
  EntityHandle entity_;
};

}  // namespace Pellix
