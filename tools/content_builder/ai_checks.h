#pragma once

#include "sheet_builder.h"

namespace Vantor {

/// Finds rows that would silently leave an AI character without behaviour.
void CheckAIs(const SheetBuilder& patch, References& references, Problems& problems);

}  // namespace Vantor
