#pragma once

#include "sheet_builder.h"

namespace Vantor {

/// Fills in omitted lists, and finds errors in a map, such as links to missing nodes, paths that
/// end where nobody can stop, and zones without area.
void CompleteMap(SheetBuilder& map, References& references, Problems& problems);

}  // namespace Vantor
