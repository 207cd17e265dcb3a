#pragma once

#include "sheet_builder.h"

namespace Vantor {

/// Finds offers that never run out and bring more than they cost, be it by way of others: whoever
/// buys those again and again has everything.
void CheckOffers(const LayeredPatch& patch, Problems& problems);

}  // namespace Vantor
