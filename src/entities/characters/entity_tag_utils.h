/*
 * Answers questions about an entity's tags and passes changes on to its `TagSimComponent`. Queries
 * only read: an entity without the component counts as having no tags. Changes fetch the component
 * through `GetOrCreateTagComponent`, which attaches one if needed, and the component then
 * announces the change.
 */
#pragma once

#include <algorithm>
#include <string_view>

#include "entities/characters/tag_sim_component.h"
#include "entities/entity.h"

namespace Vantor {

/// Checks and changes the tags of entities, with or without a `TagSimComponent`. Empty tags are
/// neither added nor removed.
class EntityTagUtils {
 public:
  static constexpr std::string_view MELEE_IN_ATTACK_TAG = "melee_in_attack";
  static constexpr std::string_view MELEE_IN_DEFENSE_TAG = "melee_in_defense";
  static constexpr std::string_view MELEE_ATTACKER_TAG = "melee_attacker";
  static constexpr std::string_view MELEE_DEFENDER_TAG = "melee_defender";
  static constexpr std::string_view TAG_PREVENT_DEATH = "tagPreventDeath";
  static constexpr std::string_view TROOP_TAG = "tagTroop";
  static constexpr std::string_view SUMMON_TAG = "tagSpawn";

  static bool HasTag(const Entity& entity, std::string_view tag) {
    const auto* tags = entity.Get<TagSimComponent>();
    return tags && tags->HasTag(tag);
  }
  /// True if `tags` is empty.
  static bool HasAllTags(const Entity& entity, const auto& tags) {
    // Stops at the first tag that is missing. `HasTag` looks up the component again for each tag.
    return std::all_of(tags.begin(), tags.end(),
                       [&](std::string_view tag) { return HasTag(entity, tag); });
  }
  // False if `tags` is empty.
  static bool HasAnyTag(const Entity& entity, const auto& tags) {
    return std::any_of(tags.begin(), tags.end(),
                       [&](std::string_view tag) { return HasTag(entity, tag); });
  }

  static void AddTag(Entity& entity, std::string_view tag) {
    // The check comes before the component is fetched, so an empty tag never causes one to be
    // attached.
    if (!tag.empty()) GetOrCreateTagComponent(entity).AddTag(tag);
  }
  static void RemoveTag(Entity& entity, std::string_view tag) {
    if (!tag.empty()) GetOrCreateTagComponent(entity).ClearTag(tag);
  }
  static TagSimComponent& GetOrCreateTagComponent(Entity& entity) {
    return entity.GetOrAttach<TagSimComponent>();
  }
};

}  // namespace Vantor
