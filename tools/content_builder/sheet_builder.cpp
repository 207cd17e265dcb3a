#include "sheet_builder.h"

#include <algorithm>

#include "platform/format.h"
#include "platform/numbers.h"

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

std::string Join(std::span<const std::string_view> words) {
  std::string joined;
  for (const std::string_view word : words)
    joined += (joined.empty() ? "" : ", ") + std::string(word);
  return joined;
}

}  // namespace

void References::Check(Problems& problems) const {
  for (const auto& [cell, sheet, uid] : references_) {
    const auto rows = rows_.find(sheet);
    if (rows == rows_.end() || !rows->second.contains(uid)) {
      problems.Add(cell.Place, Format("{0}: {1} has no row \"{2}\"", cell.Name, sheet, uid));
    }
  }
}

void SheetBuilder::Add(const SourceTable& table) {
  const auto spec = std::ranges::find(schema_, table.Sheet, &Pellix::SheetSpec::Name);
  if (spec == schema_.end()) {
    problems_->Add(table.Place, "there is no sheet named " + table.Sheet);
    return;
  }
  Index& index = FindOrAddSheet(*spec);
  std::vector<const ColumnSpec*> columns;
  for (const std::string& name : table.Columns) {
    const auto column = std::find_if(spec->Columns.begin() + 1, spec->Columns.end(),
                                     [&](const ColumnSpec& c) { return c.Name == name; });
    if (column == spec->Columns.end()) {
      problems_->Add(table.Place, Format("{0} has no column named {1}", table.Sheet, name));
      return;
    }
    columns.push_back(&*column);
    FindOrAddColumn(index, *column);
  }

  SheetSource& sheet = sheets_[index.Sheet];
  for (const SourceTable::Row& source : table.Rows) {
    const std::string uid = Unescape(source.Cells[0]);
    if (uid.empty()) {
      problems_->Add(source.Place, "the row has no uid");
      continue;
    }
    const auto [known, is_new] = index.Rows.try_emplace(uid, sheet.Rows.size());
    if (is_new) {
      sheet.Rows.push_back({uid});
      index.RowPlaces.push_back(source.Place);
      references_->AddRow(table.Sheet, uid);
    }
    std::vector<SheetSource::Cell>& row = sheet.Rows[known->second];
    row.resize(sheet.Columns.size());
    for (size_t i = 0; i < columns.size(); i++) {
      const std::string& text = source.Cells[i + 1];
      if (text.empty()) continue;
      const CellName name{source.Place, Format("{0} of {1}", columns[i]->Name, uid)};
      SheetSource::Cell& cell = row[index.Columns.find(columns[i]->Name)->second];
      if (!std::holds_alternative<std::monostate>(cell)) {
        problems_->Add(name.Place, name.Name + " has been set before");
      }
      cell = ReadCell(columns[i]->Type, text, name);
    }
  }
  for (std::vector<SheetSource::Cell>& row : sheet.Rows) row.resize(sheet.Columns.size());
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

const std::string& SheetBuilder::GetPlace(std::string_view sheet, std::string_view uid) const {
  const Index& index = indexes_.find(sheet)->second;
  return index.RowPlaces[index.Rows.find(uid)->second];
}

SheetSource::Cell SheetBuilder::ReadCell(const ColumnType& type, std::string_view text,
                                         const CellName& name) {
  const auto read_all =
      [&]<class T>(T (*read)(std::string_view, const CellName&, Problems&)) -> SheetSource::Cell {
    if (!type.IsList) return read(text, name, *problems_);
    std::vector<T> values;
    for (const std::string& entry : SplitList(text))
      values.push_back(read(entry, name, *problems_));
    return values;
  };
  switch (type.Holds) {
    case ColumnType::Value::Int:
      return read_all(&ReadInt);
    case ColumnType::Value::Float:
      return read_all(&ReadFloat);
    case ColumnType::Value::Bool:
      return ReadBool(text, name, *problems_);
    case ColumnType::Value::String:
      break;
  }
  if (!type.IsList) return ReadString(type, Unescape(text), name);
  std::vector<std::string> values;
  for (const std::string& entry : SplitList(text)) values.push_back(ReadString(type, entry, name));
  return values;
}

std::string SheetBuilder::ReadString(const ColumnType& type, std::string text,
                                     const CellName& name) {
  switch (type.Means) {
    case ColumnType::Meaning::RowUid:
      references_->Add(name, schema_[static_cast<size_t>(type.Refers)].Name, text);
      break;
    case ColumnType::Meaning::StringId:
      references_->Add(name, "Strings", text);
      break;
    case ColumnType::Meaning::Word:
      if (std::ranges::find(type.Words, text) == type.Words.end()) {
        problems_->Add(name.Place,
                       Format("{0}: \"{1}\" is none of {2}", name.Name, text, Join(type.Words)));
      }
      break;
    default:
      break;
  }
  return text;
}

}  // namespace Vantor
