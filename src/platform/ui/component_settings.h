#pragma once

#include <span>

namespace Pellix::inline Platform {

struct ComponentSetting;

/// Lets blueprints have canvases and everything that stands on them.
void RegisterUiComponents();

/// What content can set on every `Selectable`, for those who register one of their own.
std::span<const ComponentSetting> GetSelectableSettings();

}  // namespace Pellix::inline Platform
