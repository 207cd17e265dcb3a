/*
 * Turns the text of tables into SourceTable values and reports malformed lines as problems.
 * ReadTables cuts a line at "|" and tries it as the head of a table; failing that, AddLine makes
 * it a row of the latest table or joins it to the row above. Cells stay escaped in the result, and
 * Unescape or SplitList resolves them afterwards.
 */
#include "source_table.h"

#include <algorithm>
#include <optional>

#include "platform/text/text.h"

namespace Vantor {

namespace {

/// Returns the trimmed text before the next unescaped separator, and removes both from `rest`.
std::string_view TakePiece(std::string_view& rest, char separator) {
  // A backslash takes the next character with it: in `a\|b|c`, `end` goes 0, 1, 3, 4 and stops at
  // the second bar. A backslash at the very end carries it one past the text.
  size_t end = 0;
  while (end < rest.size() && rest[end] != separator) end += rest[end] == '\\' ? 2 : 1;
  end = std::min(end, rest.size());
  const std::string_view piece = rest.substr(0, end);
  rest.remove_prefix(std::min(end + 1, rest.size()));
  return Pellix::Text::Trim(piece);
}

std::vector<std::string> Split(std::string_view text, char separator) {
  std::vector<std::string> pieces;
  // Runs at least once, so an empty text gives one empty piece and callers can rely on cells[0]. A
  // separator at the very end adds no piece: "a|b|" gives two.
  do {
    pieces.emplace_back(TakePiece(text, separator));
  } while (!text.empty());
  return pieces;
}

/// Reads a table's first line, "[Sheet] | Column | Column".
std::optional<SourceTable> ReadHead(const std::vector<std::string>& cells,
                                    const std::string& place) {
  constexpr std::string_view kEntries = ": entries";
  const std::string_view head = cells[0];
  if (head.size() < 3 || head.front() != '[' || head.back() != ']') return std::nullopt;
  std::string_view name = head.substr(1, head.size() - 2);
  const bool has_entries = name.ends_with(kEntries);
  if (has_entries) name.remove_suffix(kEntries.size());
  return SourceTable{std::string(name), has_entries, place, {cells.begin() + 1, cells.end()}, {}};
}

/// Appends each cell's text to the cell above. Adds a blank in between, unless the text above ends
/// with a line break.
void Continue(const std::vector<std::string>& cells, std::vector<std::string>& above) {
  for (size_t i = 1; i < cells.size(); i++) {
    if (cells[i].empty()) continue;
    // The cells are still escaped here, so a line break is a backslash and an "n", not a real one.
    if (!above[i].empty() && !above[i].ends_with("\\n")) above[i] += ' ';
    above[i] += cells[i];
  }
}

void AddLine(std::vector<std::string> cells, const std::string& place, SourceTable& table,
             Problems& problems) {
  const size_t cell_count = table.Columns.size() + 1;
  if (cells.size() > cell_count) problems.Add(place, "there are more cells than columns");
  // Pads short lines and cuts surplus cells, so that all rows of a table have the same size.
  // Continue relies on this when it uses one index for both rows.
  cells.resize(cell_count);
  if (cells[0].empty() && !table.HasEntries && !table.Rows.empty()) {
    Continue(cells, table.Rows.back().Cells);
  } else {
    table.Rows.push_back({place, std::move(cells)});
  }
}

}  // namespace

std::vector<SourceTable> ReadTables(std::string_view text, const std::string& file,
                                    Problems& problems) {
  std::vector<SourceTable> tables;
  // After a bad head, kInNoTable skips the lines up to the next empty line or head, so that one
  // mistake is reported once.
  enum { kOutside, kInTable, kInNoTable } state = kOutside;
  for (int line_number = 1; !text.empty(); line_number++) {
    const std::string_view line = Pellix::Text::Trim(Pellix::Text::TakeUpTo(text, '\n'));
    if (line.starts_with('#')) continue;
    if (line.empty()) {
      state = kOutside;
      continue;
    }
    const std::string place = file + ":" + std::to_string(line_number);
    std::vector<std::string> cells = Split(line, '|');
    std::optional<SourceTable> table = ReadHead(cells, place);
    if (table || state == kOutside) {
      state = table ? kInTable : kInNoTable;
      if (table) {
        tables.push_back(std::move(*table));
      } else {
        problems.Add(place, "a table must begin with the name of its sheet in brackets");
      }
    } else if (state == kInTable) {
      AddLine(std::move(cells), place, tables.back(), problems);
    }
  }
  return tables;
}

std::string Unescape(std::string_view cell) {
  std::string text;
  for (size_t i = 0; i < cell.size(); i++) {
    if (cell[i] == '\\' && i + 1 < cell.size()) {
      i++;
      text += cell[i] == 'n' ? '\n' : cell[i];
    } else {
      text += cell[i];
    }
  }
  return text;
}

std::vector<std::string> SplitList(std::string_view cell) {
  std::vector<std::string> entries = Split(cell, ',');
  // Must follow the split: `a\,b, c` gives "a,b" and "c", while resolving first would give three
  // entries.
  for (std::string& entry : entries) entry = Unescape(entry);
  return entries;
}

}  // namespace Vantor
