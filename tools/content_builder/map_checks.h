#pragma once

#include "sheet_builder.h"

namespace Vantor {

/// Fills up the lists that were left out, and finds what a map's reader and those who play on it
/// would stumble over: links to nowhere, walks that break off, zones without area, objects that are
/// neither art nor known to the game.
void CompleteMap(SheetBuilder& map, References& references, Problems& problems);

}  // namespace Vantor
