#pragma once

#include <span>

#include "content_packer.h"
#include "problems.h"

namespace Vantor {

/// Reads everything in all bundles as the game would. Errors that the game would log are problems,
/// as are missing bundles that others need.
void CheckBundles(std::span<const BuiltBundle> bundles, Problems& problems);

}  // namespace Vantor
