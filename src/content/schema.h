#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <string_view>
#include <type_traits>
#include <utility>

#include "platform/system/for_each.h"
#include "platform/text/enum_table.h"

namespace Pellix {

/// Identifies a sheet by its index in an enumeration of sheets.
struct SheetIndex {
  template <class E>
  requires std::is_enum_v<E>
  constexpr SheetIndex(E sheet) : Value(static_cast<int32_t>(sheet)) {}
  constexpr explicit SheetIndex(int32_t value) : Value(value) {}

  int32_t Value;
};

/// Identifies a column of a sheet. Position 0 is the row's uid.
struct Column {
  SheetIndex Sheet;
  int32_t Position;
};

/// The type that the program expects in a column. The content builder checks sources against it;
/// readers convert cells to the type that they ask for.
struct ColumnType {
  enum class Value { String, Bool, Int, Float };
  enum class Meaning {
    Plain,
    RowUid,  // A row's uid or another name, from one of `Refers`.
    TextId,  // A text in the player's language.
    Word,    // One of `Words`.
    Date,
    Formula,
  };

  Value Holds = Value::String;
  bool IsList = false;
  Meaning Means = Meaning::Plain;
  /// Sheets of any schema, or texts like "the atlases".
  std::array<std::string_view, 6> Refers = {};
  std::span<const std::string_view> Words = {};
  size_t Length = 0;  // Of a list; 0 allows any.
};

struct ColumnSpec {
  std::string_view Name;
  ColumnType Type;
};

struct SheetSpec {
  std::string_view Name;
  std::span<const ColumnSpec> Columns;
};

/// The sheets of one kind of database, in the order of their enumeration. Each column stands at its
/// `Position`.
using Schema = std::span<const SheetSpec>;

inline const SheetSpec& GetSpec(Schema schema, SheetIndex sheet) {
  return schema[static_cast<size_t>(sheet.Value)];
}
inline const ColumnSpec& GetSpec(Schema schema, Column column) {
  return GetSpec(schema, column.Sheet).Columns[static_cast<size_t>(column.Position)];
}

// For names that come from content. They must match exactly. Keep the result: the search is linear.
std::optional<SheetIndex> FindSheet(Schema schema, std::string_view name);
std::optional<Column> FindColumn(Schema schema, SheetIndex sheet, std::string_view name);

/// The column types for `PELLIX_SHEET`.
namespace ColumnTypes {

using Value = ColumnType::Value;
using Meaning = ColumnType::Meaning;

inline constexpr ColumnType String{};
inline constexpr ColumnType Strings{.IsList = true};
inline constexpr ColumnType Bool{.Holds = Value::Bool};
inline constexpr ColumnType Int{.Holds = Value::Int};
inline constexpr ColumnType Ints{.Holds = Value::Int, .IsList = true};
inline constexpr ColumnType Float{.Holds = Value::Float};
inline constexpr ColumnType Floats{.Holds = Value::Float, .IsList = true};
inline constexpr ColumnType TextId{.Means = Meaning::TextId};
inline constexpr ColumnType TextIds{.IsList = true, .Means = Meaning::TextId};
inline constexpr ColumnType Date{.Means = Meaning::Date};
inline constexpr ColumnType Dates{.IsList = true, .Means = Meaning::Date};
inline constexpr ColumnType Formula{.Means = Meaning::Formula};

/// A row of any of these sheets.
template <class... E>
constexpr ColumnType RowOf(E... sheets) {
  return {.Means = Meaning::RowUid,
          .Refers = {EnumTable<E>::GetNames()[static_cast<size_t>(sheets)]...}};
}
template <class... E>
constexpr ColumnType RowsOf(E... sheets) {
  ColumnType type = RowOf(sheets...);
  type.IsList = true;
  return type;
}
template <class E>
constexpr ColumnType OneOf() {
  return {.Means = Meaning::Word, .Words = EnumTable<E>::GetNames()};
}
template <class E>
constexpr ColumnType EachOneOf() {
  return {.IsList = true, .Means = Meaning::Word, .Words = EnumTable<E>::GetNames()};
}
constexpr ColumnType Exactly(size_t length, ColumnType list) {
  list.Length = length;
  return list;
}

}  // namespace ColumnTypes

/// Declares a sheet's columns: `PELLIX_SHEET(SheetId::Tags, TagsColumnId, (BuffEffects, Strings),
/// (TagAspect, OneOf<TagAspect>()))`. Readers then say `TagsColumnId::BuffEffects`. Files may hold
/// the columns in any order after the uid.
#define PELLIX_SHEET(sheet, ColumnsName, ...)                                      \
  struct ColumnsName {                                                             \
   private:                                                                        \
    enum Positions { kUid, PELLIX_FOR_EACH(PELLIX_COLUMN_POSITION, __VA_ARGS__) }; \
                                                                                   \
   public:                                                                         \
    static constexpr ::Pellix::Column Uid{sheet, kUid};                            \
    PELLIX_FOR_EACH(PELLIX_COLUMN_CONSTANT, __VA_ARGS__)                           \
  };                                                                               \
  constexpr auto ColumnsOf(std::integral_constant<decltype(sheet), sheet>) {       \
    using namespace ::Pellix::ColumnTypes;                                         \
    return std::to_array<::Pellix::ColumnSpec>(                                    \
        {{"Uid", String}, PELLIX_FOR_EACH(PELLIX_COLUMN_SPEC, __VA_ARGS__)});      \
  }                                                                                \
  static_assert(true, "a semicolon may follow")
#define PELLIX_COLUMN_POSITION(column) PELLIX_COLUMN_POSITION_OF column
#define PELLIX_COLUMN_POSITION_OF(name, ...) kPositionOf##name,
#define PELLIX_COLUMN_CONSTANT(column) PELLIX_COLUMN_CONSTANT_OF column
#define PELLIX_COLUMN_CONSTANT_OF(name, ...) \
  static constexpr ::Pellix::Column name{Uid.Sheet, kPositionOf##name};
#define PELLIX_COLUMN_SPEC(column) PELLIX_COLUMN_SPEC_OF column
#define PELLIX_COLUMN_SPEC_OF(name, ...) {#name, __VA_ARGS__},

template <auto sheet>
inline constexpr auto kColumnsOf = ColumnsOf(std::integral_constant<decltype(sheet), sheet>());

/// The schema of an enumeration of sheets, each of which must be declared by a `PELLIX_SHEET`.
template <class E>
Schema GetSchemaOf() {
  static constexpr auto kSheets = []<size_t... I>(std::index_sequence<I...>) {
    return std::to_array<SheetSpec>({{EnumTable<E>::GetNames()[I], kColumnsOf<E{I}>}...});
  }
  (std::make_index_sequence<EnumTable<E>::GetNames().size()>());
  return kSheets;
}

}  // namespace Pellix
