#pragma once

#include <span>
#include <string_view>

#include "content/schema/character_words.h"
#include "core/utils/string_utils.h"
#include "entities/component_base.h"

namespace Vantor {

/// The payload of the events `TagAdded` and `TagRemoved`.
struct TagEventInfo final : public Object {
  TagEventInfo(Entity* target, std::string_view tag) : Target(target), Tag(tag) {}

  Entity* Target;
  std::string_view Tag;
};

/// Words that say what an entity is, or what is happening to it. Content can give a tag buffs,
/// which are added and removed with the tag.
class TagSimComponent final : public CustomComponent<TagSimComponent> {
 public:
  static constexpr std::string_view BLINDED_TAG = "tagBlinded";

  // These functions send no event if nothing changes.

  void AddTag(std::string_view tag);
  void AddTags(std::span<const std::string_view> tags);
  void ClearTag(std::string_view tag);

  bool HasTag(std::string_view tag) const { return tags_.Contains(tag); }
  const StringSet& GetTags() const { return tags_; }
  /// The tag's kind, from the content.
  static TagAspect GetAspect(std::string_view tag);

 private:
  void AddState(StateHash& hash) const override;
  /// Doesn't remove buffs, and sends no events.
  void OnDetached(Entity&) override { tags_.Clear(); }

  StringSet tags_;
};

}  // namespace Vantor
