#pragma once

#include "sheet_builder.h"

namespace Vantor {

/// Finds what a map's reader and those who play on it would stumble over: links to nowhere, walks
/// that break off, zones without area, objects that are neither art nor known to the game.
void CheckMap(const SheetBuilder& map, References& references, Problems& problems);

}  // namespace Vantor
