#pragma once

#include <string_view>

#include "entities/characters/tag_sim_component.h"
#include "entities/entity.h"

namespace Vantor {

/// Tags of entities that may have none.
class EntityTagUtils {
 public:
  static constexpr std::string_view MELEE_IN_ATTACK_TAG = "melee_in_attack";

  static bool HasTag(const Entity& entity, std::string_view tag) {
    const auto* tags = entity.Get<TagSimComponent>();
    return tags && tags->HasTag(tag);
  }
};

}  // namespace Vantor
