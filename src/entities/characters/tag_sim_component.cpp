/*
 * Keeps an entity's tags in a set and announces each real change only after the set has changed,
 * so observers already find the new state.
 */
#include "entities/characters/tag_sim_component.h"

#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "entities/presence.h"
#include "entities/state_hash.h"
#include "game/event_observers.h"

namespace Vantor {
namespace {

/// Observers may destroy the entity; no further event is sent then.
void Announce(EntityHandle entity, std::string_view tag, EventId id) {
  if (entity) SendSimEvent(id, TagEventInfo(entity.Get(), tag));
  // Sent for adding as well as removing, so observers must look up the tag to learn which.
  if (entity && tag == TagSimComponent::BLINDED_TAG) {
    SendSimEvent(EventId::CharacterBlindStatusChanged, *entity.Get());
  }
}

}  // namespace

void TagSimComponent::AddTag(std::string_view tag) {
  if (tags_.Add(tag)) Announce(GetAttachedEntity(), tag, EventId::TagAdded);
}

void TagSimComponent::AddTags(std::span<const std::string_view> tags) {
  const Presence presence(*this);
  for (const std::string_view tag : tags) {
    // The events of an earlier tag may end the component's presence; the remaining tags are then
    // dropped.
    if (presence) AddTag(tag);
  }
}

void TagSimComponent::ClearTag(std::string_view tag) {
  // `tag` may point into the set.
  const std::string removed = tags_.Remove(tag);
  // Empty if the set didn't have the tag.
  if (!removed.empty()) Announce(GetAttachedEntity(), removed, EventId::TagRemoved);
}

TagAspect TagSimComponent::GetAspect(std::string_view tag) {
  return StringUtils::ParseEnum<TagAspect>(
      Service::GetContentDatabase().GetString(tag, TagsColumnId::TagAspect, ""));
}

void TagSimComponent::AddState(StateHash& hash) const { hash.Add(tags_.GetItems()); }

}  // namespace Vantor
