#pragma once

#include "sheet_builder.h"

namespace Vantor {

/// Fills in omitted lists, and finds shapes that belong to no art.
void CompleteShapes(SheetBuilder& shapes, References& references, Problems& problems);

}  // namespace Vantor
