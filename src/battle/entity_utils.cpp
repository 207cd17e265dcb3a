#include "battle/entity_utils.h"

#include "entities/characters/character_component.h"
#include "entities/entity_ref.h"

namespace Vantor {

Entity* EntityUtils::GetEntity(const Ref<SceneObject>& object) {
  const Ref<EntityRef> owner = object ? object->GetUpward<EntityRef>() : nullptr;
  return owner ? owner->GetEntity() : nullptr;
}

bool EntityUtils::CanUseCover(const Entity& entity) {
  const auto* character = entity.Get<CharacterComponent>();
  return character && character->UsesCover;
}

}  // namespace Vantor
