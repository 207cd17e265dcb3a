/*
 * Finds, adds and changes the components of a layout's node. `Set` and `SetDefault` both go
 * through `Get`, which adds a missing component, so settings can arrive before the type of the
 * graphic is known.
 */
#include "ui/layout.h"

#include <algorithm>

namespace Vantor {

using Pellix::Blueprint;

static bool IsGraphic(std::string_view type) {
  return type == "Graphic" || type == "Image" || type == "RawImage" || type == "Label";
}

const Blueprint::Part* LayoutNode::Find(std::string_view type) const {
  const auto found = std::ranges::find_if(Object.Parts, [&](const Blueprint::Part& part) {
    return type == "Graphic" ? IsGraphic(part.Type) : part.Type == type;
  });
  return found == Object.Parts.end() ? nullptr : &*found;
}

Blueprint::Part& LayoutNode::Get(std::string_view type) {
  const Blueprint::Part* found = Find(IsGraphic(type) ? "Graphic" : type);
  if (!found) return Object.Parts.emplace_back(Blueprint::Part{std::string(type)});
  // `Find` returns a const pointer, so its index leads to the element that can be changed.
  Blueprint::Part& part = Object.Parts[static_cast<size_t>(found - Object.Parts.data())];
  if (type == "Graphic" || type == part.Type) return part;
  if (part.Type != "Graphic" && Source) {
    Source->Report(Object.Name + " cannot be both " + part.Type + " and " + std::string(type));
  }
  // A "Graphic" turns into the requested type and keeps its settings. After a conflict the later
  // type wins.
  part.Type = type;
  return part;
}

void LayoutNode::Set(std::string_view type, std::string_view setting, std::string value) {
  std::vector<Blueprint::Setting>& settings = Get(type).Settings;
  // Erasing first keeps each name unique among the settings.
  std::erase_if(settings, [&](const Blueprint::Setting& old) { return old.Name == setting; });
  settings.push_back({std::string(setting), std::move(value)});
}

void LayoutNode::SetDefault(std::string_view type, std::string_view setting, std::string value) {
  if (std::ranges::count(Get(type).Settings, setting, &Blueprint::Setting::Name) > 0) return;
  Set(type, setting, std::move(value));
}

}  // namespace Vantor
