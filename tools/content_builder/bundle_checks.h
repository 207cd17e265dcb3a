#pragma once

#include <span>

#include "content_packer.h"
#include "problems.h"

namespace Vantor {

/// Reads the bundles as the game would, except for the textures of sprites. Reports errors that the
/// game would log, and missing bundles that others need.
void CheckBundles(std::span<const BuiltBundle> bundles, Problems& problems);

}  // namespace Vantor
