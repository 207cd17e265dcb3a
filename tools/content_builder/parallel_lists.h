#pragma once

#include "sheet_builder.h"

namespace Vantor {

/// Finds rows whose lists belong together, entry for entry, but differ in length.
void CheckParallelLists(const SheetBuilder& sheets, Problems& problems);

}  // namespace Vantor
