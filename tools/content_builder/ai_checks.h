#pragma once

#include "sheet_builder.h"

namespace Vantor {

/// Finds AI characters that could not see, aim or act in a battle.
void CheckAIs(const SheetBuilder& patch, References& references, Problems& problems);

}  // namespace Vantor
