#pragma once

#include "sheet_builder.h"

namespace Vantor {

/// Finds rewards that the player could never use, and tasks that he could never complete.
void CheckRewards(const LayeredPatch& patch, References& references, Problems& problems);

}  // namespace Vantor
