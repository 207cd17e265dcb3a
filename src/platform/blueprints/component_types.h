#pragma once

#include <initializer_list>
#include <memory>
#include <span>
#include <string_view>
#include <type_traits>
#include <vector>

#include "platform/blueprints/setting_value.h"
#include "platform/scenes/component.h"

namespace Pellix::inline Platform {

/// Something that content can set on a component.
struct ComponentSetting {
  std::string_view Name;
  /// False if the text is invalid. A list is set even then, with empty entries in place of invalid
  /// ones.
  bool (*Apply)(Component& component, const SettingValue& text);
};

template <class Owner, class Value>
bool ApplySetting(Value Owner::*field, Component& component, const SettingValue& text) {
  return text.Read(static_cast<Owner&>(component).*field);
}
template <class Owner, class Argument>
bool ApplySetting(void (Owner::*set)(Argument), Component& component, const SettingValue& text) {
  using Value = std::remove_cvref_t<Argument>;
  constexpr bool kIsList = requires(Value list) { list.emplace_back(); };
  Value value{};
  const bool is_sound = text.Read(value);
  if (is_sound || kIsList) (static_cast<Owner&>(component).*set)(value);
  return is_sound;
}

/// `Member`: a public field of the component, or a setter.
template <auto Member>
constexpr ComponentSetting SettingOf(std::string_view name) {
  return {name, [](Component& component, const SettingValue& text) {
            return ApplySetting(Member, component, text);
          }};
}

/// A type of component that blueprints can have. Each folder registers its own types, with the
/// settings that content can use.
struct ComponentType {
  std::string_view Name;
  std::unique_ptr<Component> (*Create)();
  std::vector<ComponentSetting> Settings;

  /// `name` must live for ever. Registering it again changes nothing. `inherited`: the settings of
  /// a base class.
  template <class T>
  static void Register(std::string_view name, std::initializer_list<ComponentSetting> settings,
                       std::span<const ComponentSetting> inherited = {}) {
    Add({name, [] { return std::unique_ptr<Component>(std::make_unique<T>()); }, settings},
        inherited);
  }
  /// Null if no type has this name.
  static const ComponentType* Find(std::string_view name);
  /// Null if there is no such setting.
  const ComponentSetting* FindSetting(std::string_view name) const;

 private:
  static void Add(ComponentType type, std::span<const ComponentSetting> inherited);
};

}  // namespace Pellix::inline Platform
