#pragma once

#include "content/schema.h"

namespace Vantor {

/// Of the game's content database: all sheets of `SheetId`.
Pellix::Schema GetGameSchema();

}  // namespace Vantor
