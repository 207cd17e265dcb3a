#pragma once

#include "sheet_builder.h"

namespace Vantor {

/// Finds rows with which a fighter of the computer would stand about, and nobody be told.
void CheckMinds(const SheetBuilder& patch, References& references, Problems& problems);

}  // namespace Vantor
