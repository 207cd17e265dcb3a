#pragma once

#include <span>

#include "content_packer.h"
#include "problems.h"

namespace Vantor {

/// Reads everything in all bundles as the game would. What the game would complain of is a problem,
/// as is a bundle that another one needs and that is not among them.
void CheckBundles(std::span<const BuiltBundle> bundles, Problems& problems);

}  // namespace Vantor
