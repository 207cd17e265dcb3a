#pragma once

#include <span>

#include "sheet_builder.h"

namespace Vantor {

/// The sheet of art that says which figures and things can move.
inline constexpr std::string_view kAnimatorsSheet = "Animator";

/// Finds errors in the game's tables that no single cell shows: lists that don't fit together,
/// actions that the game would not find, and missing texts whose ids derive from a row's uid.
/// `below` are the patches that the game reads before this one, in their order.
void CheckPatch(const SheetBuilder& patch, std::span<const SheetBuilder> below,
                References& references, Problems& problems);

}  // namespace Vantor
