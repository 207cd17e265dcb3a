#pragma once

#include "sheet_builder.h"

namespace Vantor {

/// Fills in omitted lists, and finds errors in a map: links to nowhere, walks that break off, zones
/// without area, objects that are neither art nor known to the game.
void CompleteMap(SheetBuilder& map, References& references, Problems& problems);

}  // namespace Vantor
