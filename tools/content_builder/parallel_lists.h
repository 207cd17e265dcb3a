#pragma once

#include <span>
#include <vector>

#include "sheet_builder.h"

namespace Vantor {

/// Lists in a sheet's rows that must have the same length, since their entries belong together.
struct ParallelLists {
  std::vector<Pellix::Column> GetAll() const;

  std::vector<Pellix::Column> Needed;  // A row with any of the lists needs all of these.
  std::vector<Pellix::Column> Optional = {};
};

/// Finds rows of `sheets` whose lists differ in length. A list that a row leaves out is taken from
/// the last patch in `below` that has it, as in the game.
void CheckLengths(const SheetBuilder& sheets, std::span<const ParallelLists> groups,
                  std::span<const SheetBuilder> below, Problems& problems);

/// Like `CheckLengths`, for a file that isn't a patch. Also fills omitted lists with empty texts or
/// 0, since the file's readers expect all lists.
void CompleteLists(SheetBuilder& sheets, std::span<const ParallelLists> groups, Problems& problems);

}  // namespace Vantor
