#include "sheet_builder.h"

#include <algorithm>
#include <array>

#include "platform/format.h"
#include "platform/numbers.h"
#include "shared_support/formula/formula_program.h"

namespace Vantor {

using Pellix::ColumnSpec;
using Pellix::ColumnType;
using Pellix::Format;
using Pellix::Numbers;
using Pellix::SheetSource;

namespace {

int32_t ReadInt(std::string_view text, const CellName& name, Problems& problems) {
  int32_t value = 0;
  if (Numbers::ParseInt32(text, value) != Numbers::ParseResult::Ok) {
    problems.Add(name.Place, Format("{0}: \"{1}\" is no whole number", name.Name, text));
  }
  return value;
}

float ReadFloat(std::string_view text, const CellName& name, Problems& problems) {
  float value = 0;
  if (Numbers::ParseFloat(text, value) != Numbers::ParseResult::Ok) {
    problems.Add(name.Place, Format("{0}: \"{1}\" is no number", name.Name, text));
  }
  return value;
}

bool ReadBool(std::string_view text, const CellName& name, Problems& problems) {
  if (text != "true" && text != "false") {
    problems.Add(name.Place, Format("{0}: \"{1}\" is neither true nor false", name.Name, text));
  }
  return text == "true";
}

template <class T>
constexpr bool kIsList = !std::is_same_v<T, std::string> && requires(T value) {
  value.size();
};

/// 0 for what is no list.
size_t CountEntries(const SheetSource::Cell& cell) {
  return std::visit(
      []<class T>(const T& value) -> size_t {
        if constexpr (kIsList<T>) return value.size();
        return 0;
      },
      cell);
}

/// Puts the entries of a list behind those of another one of its type, or of none yet.
void Append(const SheetSource::Cell& entries, SheetSource::Cell& list) {
  if (std::holds_alternative<std::monostate>(list)) {
    list = entries;
    return;
  }
  std::visit(
      [&]<class T>(T& known) {
        if constexpr (kIsList<T>) {
          const T& added = std::get<T>(entries);
          known.insert(known.end(), added.begin(), added.end());
        }
      },
      list);
}

bool IsDate(std::string_view text) {
  constexpr std::string_view kForm = "0000-00-00T00:00:00.000";
  return std::ranges::equal(text, kForm, [](char c, char form) {
    return form == '0' ? c >= '0' && c <= '9' : c == form;
  });
}

std::string Join(std::span<const std::string_view> words) {
  std::string joined;
  for (const std::string_view word : words) {
    if (!word.empty()) joined += (joined.empty() ? "" : ", ") + std::string(word);
  }
  return joined;
}

}  // namespace

bool References::HasRow(std::string_view sheet, std::string_view uid) const {
  const auto rows = rows_.find(sheet);
  return (rows != rows_.end() && rows->second.contains(uid)) ||
         (outer_ && outer_->HasRow(sheet, uid));
}

void References::Check(Problems& problems) const {
  for (const auto& [cell, sheets, uid] : references_) {
    if (std::ranges::any_of(sheets, [&, &uid = uid](auto sheet) { return HasRow(sheet, uid); })) {
      continue;
    }
    problems.Add(cell.Place, Format("{0}: {1} has no row \"{2}\"", cell.Name, Join(sheets), uid));
  }
}

void SheetBuilder::Add(const SourceTable& table) {
  const auto spec = std::ranges::find(schema_, table.Sheet, &Pellix::SheetSpec::Name);
  if (spec == schema_.end()) {
    problems_->Add(table.Place, "there is no sheet named " + table.Sheet);
    return;
  }
  Index& index = FindOrAddSheet(*spec);
  std::vector<std::pair<const ColumnSpec*, size_t>> columns;
  for (const std::string& name : table.Columns) {
    const auto column = std::find_if(spec->Columns.begin() + 1, spec->Columns.end(),
                                     [&](const ColumnSpec& c) { return c.Name == name; });
    if (column == spec->Columns.end()) {
      problems_->Add(table.Place, Format("{0} has no column named {1}", table.Sheet, name));
      return;
    }
    if (table.HasEntries && !column->Type.IsList) {
      problems_->Add(table.Place, name + " is no list");
      return;
    }
    columns.emplace_back(&*column, FindOrAddColumn(index, *column));
  }

  SheetSource& sheet = sheets_[index.Sheet];
  std::string uid;
  for (const SourceTable::Row& source : table.Rows) {
    if (!table.HasEntries || !source.Cells[0].empty()) uid = Unescape(source.Cells[0]);
    if (uid.empty()) {
      problems_->Add(source.Place, "the row has no uid");
      continue;
    }
    const size_t row = FindOrAddRow(index, uid, source.Place);
    sheet.Rows[row].resize(sheet.Columns.size());
    for (size_t i = 0; i < columns.size(); i++) {
      const auto [column, position] = columns[i];
      const CellName name{source.Place, Format("{0} of {1}", column->Name, uid)};
      SheetSource::Cell& cell = sheet.Rows[row][position];
      if (table.HasEntries) {
        AddEntry(*column, source.Cells[i + 1], name, cell);
        index.EntryPlaces[{row, position}].push_back(source.Place);
      } else if (!source.Cells[i + 1].empty()) {
        SetCell(*column, source.Cells[i + 1], name, cell);
      }
    }
  }
  for (std::vector<SheetSource::Cell>& row : sheet.Rows) row.resize(sheet.Columns.size());
}

size_t SheetBuilder::FindOrAddRow(Index& index, const std::string& uid, const std::string& place) {
  SheetSource& sheet = sheets_[index.Sheet];
  const auto [known, is_new] = index.Rows.try_emplace(uid, sheet.Rows.size());
  if (is_new) {
    sheet.Rows.push_back({uid});
    index.RowPlaces.push_back(place);
    references_->AddRow(sheet.Name, uid);
  }
  return known->second;
}

void SheetBuilder::SetCell(const ColumnSpec& column, const std::string& text, const CellName& name,
                           SheetSource::Cell& cell) {
  if (!std::holds_alternative<std::monostate>(cell)) {
    problems_->Add(name.Place, name.Name + " has been set before");
  }
  cell = ReadCell(column.Type,
                  column.Type.IsList ? SplitList(text) : std::vector<std::string>{Unescape(text)},
                  name);
}

void SheetBuilder::AddEntry(const ColumnSpec& column, const std::string& text, const CellName& name,
                            SheetSource::Cell& list) {
  ColumnType type = column.Type;
  std::string entry = Unescape(text);
  if (entry.empty()) {
    type.Means = ColumnType::Meaning::Plain;  // It says nothing that could be wrong.
    if (type.Holds != ColumnType::Value::String) entry = "0";
  }
  Append(ReadCell(type, {entry}, name), list);
}

SheetBuilder::Index& SheetBuilder::FindOrAddSheet(const Pellix::SheetSpec& spec) {
  const auto [index, is_new] = indexes_.try_emplace(std::string(spec.Name));
  if (is_new) {
    index->second.Sheet = sheets_.size();
    sheets_.push_back({.Name = std::string(spec.Name), .Columns = {{"Uid"}}, .Rows = {}});
  }
  return index->second;
}

size_t SheetBuilder::FindOrAddColumn(Index& index, const ColumnSpec& column) {
  std::vector<SheetSource::Column>& columns = sheets_[index.Sheet].Columns;
  const auto [known, is_new] = index.Columns.try_emplace(std::string(column.Name), columns.size());
  if (is_new) {
    columns.push_back({std::string(column.Name), column.Type.Holds, column.Type.IsList});
  }
  return known->second;
}

void SheetBuilder::FillUp(std::span<const Pellix::Column> lists) {
  const Pellix::SheetSpec& spec = GetSpec(lists[0].Sheet);
  const auto known = indexes_.find(spec.Name);
  if (known == indexes_.end()) return;
  std::vector<size_t> positions;
  std::vector<SheetSource::Cell> fillers;
  for (const Pellix::Column& list : lists) {
    const ColumnSpec& column = spec.Columns[static_cast<size_t>(list.Position)];
    positions.push_back(FindOrAddColumn(known->second, column));
    AddEntry(column, "", {}, fillers.emplace_back());
  }
  SheetSource& sheet = sheets_[known->second.Sheet];
  for (std::vector<SheetSource::Cell>& row : sheet.Rows) {
    row.resize(sheet.Columns.size());
    size_t length = 0;
    for (const size_t position : positions) length = std::max(length, CountEntries(row[position]));
    for (size_t i = 0; i < positions.size(); i++) {
      while (CountEntries(row[positions[i]]) < length) Append(fillers[i], row[positions[i]]);
    }
  }
}

std::vector<std::string> SheetBuilder::GetUids(Pellix::SheetIndex sheet) const {
  std::vector<std::string> uids;
  const auto index = indexes_.find(GetSpec(sheet).Name);
  if (index == indexes_.end()) return uids;
  for (const auto& row : sheets_[index->second.Sheet].Rows) {
    uids.push_back(std::get<std::string>(row[0]));
  }
  return uids;
}

const SheetSource::Cell* SheetBuilder::FindCell(std::string_view uid, Pellix::Column column) const {
  const auto index = indexes_.find(GetSpec(column.Sheet).Name);
  if (index == indexes_.end()) return nullptr;
  const auto row = index->second.Rows.find(uid);
  const auto position = index->second.Columns.find(GetName(column));
  if (row == index->second.Rows.end() || position == index->second.Columns.end()) return nullptr;
  return &sheets_[index->second.Sheet].Rows[row->second][position->second];
}

size_t SheetBuilder::GetLength(std::string_view uid, Pellix::Column column) const {
  const SheetSource::Cell* cell = FindCell(uid, column);
  return cell ? CountEntries(*cell) : 0;
}

const std::string& SheetBuilder::GetPlace(std::string_view uid, Pellix::SheetIndex sheet) const {
  const Index& index = indexes_.find(GetSpec(sheet).Name)->second;
  return index.RowPlaces[index.Rows.find(uid)->second];
}

const std::string& SheetBuilder::GetPlace(std::string_view uid, Pellix::Column column,
                                          size_t entry) const {
  const Index& index = indexes_.find(GetSpec(column.Sheet).Name)->second;
  const auto places = index.EntryPlaces.find(
      {index.Rows.find(uid)->second, index.Columns.find(GetName(column))->second});
  if (places == index.EntryPlaces.end() || entry >= places->second.size()) {
    return GetPlace(uid, column.Sheet);
  }
  return places->second[entry];
}

SheetSource::Cell SheetBuilder::ReadCell(const ColumnType& type,
                                         const std::vector<std::string>& texts,
                                         const CellName& name) {
  const auto read_all =
      [&]<class T>(T (*read)(std::string_view, const CellName&, Problems&)) -> SheetSource::Cell {
    if (!type.IsList) return read(texts[0], name, *problems_);
    std::vector<T> values;
    for (const std::string& text : texts) values.push_back(read(text, name, *problems_));
    return values;
  };
  switch (type.Holds) {
    case ColumnType::Value::Int:
      return read_all(&ReadInt);
    case ColumnType::Value::Float:
      return read_all(&ReadFloat);
    case ColumnType::Value::Bool:
      return ReadBool(texts[0], name, *problems_);
    case ColumnType::Value::String:
      break;
  }
  if (!type.IsList) return ReadString(type, texts[0], name);
  std::vector<std::string> values;
  for (const std::string& text : texts) values.push_back(ReadString(type, text, name));
  return values;
}

std::string SheetBuilder::ReadString(const ColumnType& type, std::string text,
                                     const CellName& name) {
  switch (type.Means) {
    case ColumnType::Meaning::RowUid:
      references_->Add(name, type.Refers, text);
      break;
    case ColumnType::Meaning::StringId:
      references_->Add(name, std::array{std::string_view("Strings")}, text);
      break;
    case ColumnType::Meaning::Word:
      if (std::ranges::find(type.Words, text) == type.Words.end()) {
        problems_->Add(name.Place,
                       Format("{0}: \"{1}\" is none of {2}", name.Name, text, Join(type.Words)));
      }
      break;
    case ColumnType::Meaning::Date:
      if (type.IsList && text == "0") break;  // None.
      if (!IsDate(text)) {
        problems_->Add(name.Place, Format("{0}: \"{1}\" is no date like 2030-12-31T23:59:59.000",
                                          name.Name, text));
      }
      break;
    case ColumnType::Meaning::Formula:
      CheckFormula(text, name);
      break;
    case ColumnType::Meaning::Plain:
      break;
  }
  return text;
}

void SheetBuilder::CheckFormula(const std::string& formula, const CellName& name) {
  if (formula.empty()) return;
  std::string fault;
  try {
    fault = Portway::CompileFormula(formula).Fault;
  } catch (const Pellix::Exception& e) {
    fault = e.what();
  }
  if (!fault.empty()) problems_->Add(name.Place, Format("{0}: {1}", name.Name, fault));
}

}  // namespace Vantor
