#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "problems.h"

namespace Vantor {

/// A table as people write it. Its first line names the sheet and its columns, each further line is
/// a row:
///
///     [Characters] | Role | MovementSpeed | Tags
///     charRook     | tank | 4.5           | armored, melee
///
/// Blanks around cells don't count. "#" at the beginning of a line begins a comment. A table ends
/// at an empty line or at the next table. Within a cell, "\n" is a line break, and a backslash
/// escapes "|", "," and itself.
///
/// A line without a uid continues the row above, and its cells continue the texts there:
///
///     [Strings]     | Text
///     lore_charRook | Rook keeps the lock at Vexmoor,
///                   | as his mother did.
///
/// Lists that belong together can be written one entry a line. In such a table, an empty cell is an
/// empty text or 0:
///
///     [LootLists: entries] | Item  | Weight
///     loot_breakfast       | toast | 3
///                          | jam   | 1
struct SourceTable {
  struct Row {
    std::string Place;
    std::vector<std::string> Cells;  // As written; the first is the uid.
  };

  std::string Sheet;
  bool HasEntries = false;
  std::string Place;
  std::vector<std::string> Columns;  // Without the column of uids.
  std::vector<Row> Rows;
};

/// Reads the tables of a text. `file`: the path, for reports of problems.
std::vector<SourceTable> ReadTables(std::string_view text, const std::string& file,
                                    Problems& problems);

/// A cell's text with its escapes resolved.
std::string Unescape(std::string_view cell);
/// The entries of a list, without the blanks around them and with their escapes resolved.
std::vector<std::string> SplitList(std::string_view cell);

}  // namespace Vantor
