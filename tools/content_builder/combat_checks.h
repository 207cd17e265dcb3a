#pragma once

#include <span>
#include <string_view>

#include "sheet_builder.h"

namespace Vantor {

/// What `References` calls the locators of all models, such as "charRook/locator_muzzle".
inline constexpr std::string_view kLocatorsSheet = "Locators";

/// Finds errors of weapons, projectiles, characters and breakable objects that a battle would not
/// report, although shots could not be fired, hit or be seen. `below`: the patches that the game
/// reads before this one, in their order.
void CheckCombat(const SheetBuilder& patch, std::span<const SheetBuilder> below,
                 const SheetBuilder& shapes, References& references, Problems& problems);

}  // namespace Vantor
