#pragma once

#include <span>
#include <vector>

#include "sheet_builder.h"

namespace Vantor {

/// Lists of a sheet that belong together, entry for entry.
using ParallelLists = std::vector<Pellix::Column>;

std::span<const ParallelLists> GetPatchLists();
// Readers take these to be complete.
std::span<const ParallelLists> GetShapeLists();
std::span<const ParallelLists> GetMapLists();

/// Finds rows whose lists differ in length. A row may leave lists out.
void CheckLengths(const SheetBuilder& sheets, std::span<const ParallelLists> groups,
                  Problems& problems);

}  // namespace Vantor
