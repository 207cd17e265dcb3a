/*
 * Keeps the component types by name, so that content can create components and look up their
 * settings; registration has to come before the lookup.
 */
#include "platform/blueprints/component_types.h"

#include <algorithm>
#include <map>

namespace Pellix::inline Platform {

static std::map<std::string_view, ComponentType>& GetTypes() {
  static std::map<std::string_view, ComponentType> types;
  return types;
}

// Own settings come before inherited ones, and FindSetting takes the first match, so a type can
// replace a setting of its base class.
void ComponentType::Add(ComponentType type, std::span<const ComponentSetting> inherited) {
  type.Settings.insert(type.Settings.end(), inherited.begin(), inherited.end());
  type.Settings.push_back(SettingOf<&Component::SetEnabled>("Enabled"));
  GetTypes().emplace(type.Name, std::move(type));
}

const ComponentType* ComponentType::Find(std::string_view name) {
  const auto found = GetTypes().find(name);
  return found == GetTypes().end() ? nullptr : &found->second;
}

const ComponentSetting* ComponentType::FindSetting(std::string_view name) const {
  const auto found = std::ranges::find(Settings, name, &ComponentSetting::Name);
  return found == Settings.end() ? nullptr : &*found;
}

}  // namespace Pellix::inline Platform
