#pragma once

#include <string_view>

#include "entities/entity.h"

namespace Vantor {

/// What `CharacterCreated` and `DynamicObjectCreated` carry.
struct EntityCreateInfo final : public Object {
  EntityCreateInfo(Pellix::Entity* entity, std::string_view uid) : Entity(entity), Uid(uid) {}

  Pellix::Entity* Entity;
  std::string_view Uid;  // Its row of content.
};

}  // namespace Vantor
