#pragma once

#include "sheet_builder.h"

namespace Vantor {

/// Finds rewards that players could never use, and tasks that they could never complete.
void CheckRewards(const LayeredPatch& patch, References& references, Problems& problems);

/// Finds loot lists, containers and crates that can contain themselves: opening one would fail,
/// always or by chance. False if there are any.
bool CheckNesting(const LayeredPatch& patch, Problems& problems);

}  // namespace Vantor
