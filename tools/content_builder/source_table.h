#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Vantor {

/// All that is wrong with the content, told at once.
class Problems {
 public:
  /// `place` as an editor finds it: file and line.
  void Add(std::string_view place, std::string_view what);
  bool IsEmpty() const { return texts_.empty(); }
  const std::vector<std::string>& GetTexts() const { return texts_; }

 private:
  std::vector<std::string> texts_;
};

/// A table as people write it. Its first line names the sheet and its columns, each further line is
/// a row:
///
///     [Characters] | Role | MovementSpeed | Tags
///     charRook     | tank | 4.5           | armored, melee
///
/// Blanks around cells don't count. "#" at the beginning of a line begins a comment, an empty line
/// ends the table. Within a cell "\n" is a line break, and a backslash takes the meaning from "|",
/// "," and itself.
struct SourceTable {
  struct Row {
    std::string Place;
    std::vector<std::string> Cells;  // As written; the first is the uid.
  };

  std::string Sheet;
  std::string Place;
  std::vector<std::string> Columns;  // Without the uid's.
  std::vector<Row> Rows;
};

/// The tables of a text; `file` names it in problems.
std::vector<SourceTable> ReadTables(std::string_view text, const std::string& file,
                                    Problems& problems);

/// What a cell says, its escapes resolved.
std::string Unescape(std::string_view cell);
/// The entries of a list, without the blanks around them.
std::vector<std::string> SplitList(std::string_view cell);

}  // namespace Vantor
