#pragma once

#include "sheet_builder.h"

namespace Vantor {

/// Finds offers that never run out and bring more than they cost, directly or through other offers:
/// players could repeat them for endless profit.
void CheckOffers(const LayeredPatch& patch, Problems& problems);

}  // namespace Vantor
