#pragma once

#include <span>
#include <string_view>

#include "sheet_builder.h"

namespace Vantor {

/// The sheet name in `References` for the locators of models, such as "charRook/locator_muzzle".
inline constexpr std::string_view kLocatorsSheet = "Locators";

/// Finds errors of weapons, projectiles, characters and breakable objects, such as shots that never
/// hit or can't be seen. `below`: the patches that the game reads before `patch`, the oldest first.
void CheckCombat(const SheetBuilder& patch, std::span<const SheetBuilder> below,
                 const SheetBuilder& shapes, References& references, Problems& problems);

}  // namespace Vantor
