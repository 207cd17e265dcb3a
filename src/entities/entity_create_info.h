#pragma once

#include <string_view>

#include "entities/entity.h"

namespace Vantor {

/// The payload of the events `CharacterCreated` and `DynamicObjectCreated`.
struct EntityCreateInfo final : public Object {
  EntityCreateInfo(Pellix::Entity* entity, std::string_view uid) : Entity(entity), Uid(uid) {}

  Pellix::Entity* Entity;
  std::string_view Uid;  // The entity's row of content.
};

}  // namespace Vantor
