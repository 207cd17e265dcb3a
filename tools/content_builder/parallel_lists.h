#pragma once

#include <span>
#include <vector>

#include "sheet_builder.h"

namespace Vantor {

/// Lists of a sheet that belong together, entry for entry.
struct ParallelLists {
  std::vector<Pellix::Column> GetAll() const;

  std::vector<Pellix::Column> Needed;  // By a row that has any of the lists.
  std::vector<Pellix::Column> Optional = {};
};

/// Finds rows of `sheets` whose lists differ in length. Where a row leaves a list out, that of the
/// last patch in `below` counts that has it, as it will in the game.
void CheckLengths(const SheetBuilder& sheets, std::span<const ParallelLists> groups,
                  std::span<const SheetBuilder> below, Problems& problems);

/// The same for a file that stands alone, and whose readers take all lists to be there: those that
/// were left out are filled with empty texts and 0.
void CompleteLists(SheetBuilder& sheets, std::span<const ParallelLists> groups, Problems& problems);

}  // namespace Vantor
