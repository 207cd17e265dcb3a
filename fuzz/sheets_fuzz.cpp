#include <cstdlib>

#include "content/lang.h"
#include "content/qvy_file.h"
#include "content/sheet.h"
#include "content/sheet_writer.h"
#include "core/logging/debug.h"
#include "core/logging/engine_log_appender.h"
#include "fuzz.h"
#include "platform/text/text.h"

namespace Pellix {
namespace {

using Value = ColumnType::Value;

void ReadAsAnything(const Sheet& sheet, int row, int column) {
  if (!Text::IsSound(sheet.GetString(row, column).value_or(""))) std::abort();
  sheet.GetBool(row, column);
  sheet.GetInt(row, column);
  sheet.GetUint(row, column);
  sheet.GetFloat(row, column);
  sheet.GetStringArray(row, column);
  sheet.GetIntArray(row, column);
  sheet.GetFloatArray(row, column);
}

SheetSource::Column CopyColumn(const Sheet::ColumnInfo& column) {
  const std::string name(column.Name);
  switch (column.Type) {
    case CellType::Boolean:
      return {name, Value::Bool};
    case CellType::NonNegativeInt:
    case CellType::RawInt:
      return {name, Value::Int};
    case CellType::Float:
      return {name, Value::Float};
    case CellType::StringArray:
      return {name, Value::String, true};
    case CellType::NonNegativeIntArray:
    case CellType::RawIntArray:
      return {name, Value::Int, true};
    case CellType::FloatArray:
      return {name, Value::Float, true};
    default:
      return {name};
  }
}

template <class Copy>
SheetSource::Cell CopyValue(const auto& value) {
  if (!value) return {};
  if constexpr (std::is_arithmetic_v<Copy>) {
    return *value;
  } else {
    return Copy(value->begin(), value->end());
  }
}

SheetSource::Cell CopyCell(const Sheet& sheet, int row, int column,
                           const SheetSource::Column& type) {
  switch (type.Holds) {
    case Value::Bool:
      return CopyValue<bool>(sheet.GetBool(row, column));
    case Value::Int:
      return type.IsList ? CopyValue<std::vector<int32_t>>(sheet.GetIntArray(row, column))
                         : CopyValue<int32_t>(sheet.GetInt(row, column));
    case Value::Float:
      return type.IsList ? CopyValue<std::vector<float>>(sheet.GetFloatArray(row, column))
                         : CopyValue<float>(sheet.GetFloat(row, column));
    case Value::String:
      break;
  }
  return type.IsList ? CopyValue<std::vector<std::string>>(sheet.GetStringArray(row, column))
                     : CopyValue<std::string>(sheet.GetString(row, column));
}

/// The file's values as `WriteSheetFile` encodes them, which is only one of the valid forms.
Bytes Rewrite(const QvyFile& file) {
  std::vector<SheetSource> copies;
  for (const auto& sheet : file.GetAllSheets()) {
    SheetSource& copy = copies.emplace_back();
    copy.Name = sheet->GetName();
    for (const auto& column : sheet->GetColumns()) copy.Columns.push_back(CopyColumn(column));
    for (int row = 0; row < sheet->GetRowCount(); row++) {
      auto& cells = copy.Rows.emplace_back();
      for (const SheetSource::Column& type : copy.Columns) {
        cells.push_back(CopyCell(*sheet, row, static_cast<int>(cells.size()), type));
      }
    }
  }
  return WriteSheetFile(copies);
}

}  // namespace

/// A sheet file must be refused, or else any cell must be readable as any type, and all values must
/// survive writing and reading. It must also work as a string table.
void Fuzz(ByteView input) {
  Debug::RemoveLogAppender(EngineLogAppender::GetInstance());
  const QvyFile file(Bytes(input.begin(), input.end()));
  for (const auto& sheet : file.GetAllSheets()) {
    const auto columns = static_cast<int>(sheet->GetColumns().size());
    // Includes the cells just beyond the edges.
    for (int row = -1; row <= sheet->GetRowCount(); row++) {
      for (int column = -1; column <= columns; column++) ReadAsAnything(*sheet, row, column);
    }
  }

  Lang lang;
  lang.AddStrings(file);
  for (const auto& sheet : file.GetAllSheets()) {
    for (int row = 0; row < sheet->GetRowCount(); row++) {
      lang.Get(sheet->GetUid(row).value_or(""), "Ann", 1234, 0.5F);
    }
  }

  const Bytes rewritten = Rewrite(file);
  if (Rewrite(QvyFile(rewritten)) != rewritten) std::abort();
}

}  // namespace Pellix
