#pragma once

#include <span>
#include <string_view>

#include "sheet_builder.h"

namespace Vantor {

/// What `References` calls the locators of all models, such as "charRook/locator_muzzle".
inline constexpr std::string_view LOCATORS_SHEET = "Locators";

/// Finds the rows of weapons, projectiles, fighters and things to break with which a battle would
/// run without a complaint, and yet a shot would never leave, hit or show. `below` are the patches
/// that the game reads before this one, in their order.
void CheckCombat(const SheetBuilder& patch, std::span<const SheetBuilder> below,
                 const SheetBuilder& shapes, References& references, Problems& problems);

}  // namespace Vantor
