#pragma once

#include <span>

#include "sheet_builder.h"

namespace Vantor {

/// The sheet in the art tables that lists the objects with an animator.
inline constexpr std::string_view kAnimatorsSheet = "Animator";

/// Finds errors in a patch that the types of its cells don't show, such as lists of different
/// lengths, actions that the game would not find, and missing texts whose ids derive from a row's
/// uid. `below`: the patches that the game reads before `patch`, the oldest first.
void CheckPatch(const SheetBuilder& patch, std::span<const SheetBuilder> below,
                References& references, Problems& problems);

}  // namespace Vantor
