#pragma once

#include <set>
#include <string>
#include <string_view>

#include "entities/component_base.h"

namespace Vantor {

/// Words that say what an entity is or goes through.
class TagSimComponent final : public CustomComponent<TagSimComponent> {
 public:
  void AddTag(std::string_view tag) { tags_.emplace(tag); }
  bool HasTag(std::string_view tag) const { return tags_.contains(tag); }

 private:
  void OnDetached(Entity&) override { tags_.clear(); }

  std::set<std::string, std::less<>> tags_;
};

}  // namespace Vantor
