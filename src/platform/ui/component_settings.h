#pragma once

#include <span>
#include <string_view>

namespace Pellix::inline Platform {

struct ComponentSetting;

/// Lets blueprints have canvases, graphics, controls and layouts.
void RegisterUiComponents();

/// The settings that every `Selectable` has in content, for registering a class derived from it.
std::span<const ComponentSetting> GetSelectableSettings();

/// The `KeyCode` of a single ASCII character, "Space", "Return" or "Escape"; 0 for all else.
int FindKey(std::string_view name);

}  // namespace Pellix::inline Platform
