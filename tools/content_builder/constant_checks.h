#pragma once

#include "sheet_builder.h"

namespace Vantor {

/// Finds game constants whose values the game can't read, and times below 0.
void CheckConstants(const SheetBuilder& patch, Problems& problems);

}  // namespace Vantor
