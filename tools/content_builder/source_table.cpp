#include "source_table.h"

#include "platform/text.h"

namespace Vantor {

namespace {

/// Takes text off `rest` up to a bare separator, and the separator too.
std::string_view TakePiece(std::string_view& rest, char separator) {
  size_t end = 0;
  while (end < rest.size() && rest[end] != separator) end += rest[end] == '\\' ? 2 : 1;
  end = std::min(end, rest.size());
  const std::string_view piece = rest.substr(0, end);
  rest.remove_prefix(std::min(end + 1, rest.size()));
  return Pellix::Text::Trim(piece);
}

std::vector<std::string> Split(std::string_view text, char separator) {
  std::vector<std::string> pieces;
  do {
    pieces.emplace_back(TakePiece(text, separator));
  } while (!text.empty());
  return pieces;
}

}  // namespace

void Problems::Add(std::string_view place, std::string_view what) {
  texts_.push_back(std::string(place) + ": " + std::string(what));
}

std::vector<SourceTable> ReadTables(std::string_view text, const std::string& file,
                                    Problems& problems) {
  std::vector<SourceTable> tables;
  enum { kOutside, kInTable, kInNoTable } state = kOutside;
  for (int line_number = 1; !text.empty(); line_number++) {
    const size_t end = std::min(text.find('\n'), text.size());
    const std::string_view line = Pellix::Text::Trim(text.substr(0, end));
    text.remove_prefix(std::min(end + 1, text.size()));
    if (line.starts_with('#')) continue;
    if (line.empty()) {
      state = kOutside;
      continue;
    }
    const std::string place = file + ":" + std::to_string(line_number);
    std::vector<std::string> cells = Split(line, '|');
    if (state == kOutside) {
      const std::string& name = cells[0];
      state = name.size() > 2 && name.front() == '[' && name.back() == ']' ? kInTable : kInNoTable;
      if (state == kInTable) {
        tables.push_back(
            {name.substr(1, name.size() - 2), place, {cells.begin() + 1, cells.end()}, {}});
      } else {
        problems.Add(place, "a table must begin with the name of its sheet in brackets");
      }
    } else if (state == kInTable) {
      const size_t cell_count = tables.back().Columns.size() + 1;
      if (cells.size() > cell_count) problems.Add(place, "there are more cells than columns");
      cells.resize(cell_count);
      tables.back().Rows.push_back({place, std::move(cells)});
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
  for (std::string& entry : entries) entry = Unescape(entry);
  return entries;
}

}  // namespace Vantor
