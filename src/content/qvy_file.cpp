/*
 * Parses a file into sheets, front to back in one pass. `Parser` reads the tables of strings,
 * numbers and arrays first, because columns and cells refer to their entries by number and such a
 * number is checked against the table's size. Then come the sheet names and the sheets themselves,
 * which share the tables and the file's bytes. A part that can't be read logs its error, the
 * enclosing step adds a line of its own, and `Unreadable` ends the parse in the constructor of
 * `QvyFile`, which is then left without sheets.
 */
#include "content/qvy_file.h"

#include <algorithm>
#include <bit>
#include <cstring>
#include <unordered_set>

#include "content/sheet.h"
#include "core/logging/debug.h"
#include "platform/text/text.h"

namespace Pellix {

namespace {

/// Thrown after the error was logged, to abandon the file.
struct Unreadable {};

/// An error message that is only formatted when it is needed.
struct Message {
  Message(const char* format, std::string_view kind = {}) : Format(format), Kind(kind) {}

  const char* Format;
  // A view: the text must outlive the message, which is why `ParseArrays` keeps its composed kinds
  // in local strings.
  std::string_view Kind;
};

void Log(const Message& message) {
  Debug::LogError("QvyFile: " + Format(message.Format, message.Kind));
}

[[noreturn]] void Fail(const Message& message) {
  Log(message);
  throw Unreadable();
}

[[noreturn]] void FailWith(const char* format, const auto&... arguments) {
  // The finished text goes in as an argument, so braces in a sheet's name are not taken for
  // placeholders.
  Fail({"{0}", Format(format, arguments...)});
}

[[noreturn]] void FailOnIndex(std::string_view kind, uint32_t index, size_t count) {
  FailWith("invalid {0} index: {1}:{2}", kind, static_cast<int32_t>(index), count);
}

/// Reads the file's bytes from front to back.
class Reader {
 public:
  explicit Reader(ByteView file) : file_(file), rest_(file) {}

  size_t GetRest() const { return rest_.size(); }
  size_t GetPosition() const { return file_.size() - rest_.size(); }

  /// Takes the next byte if it is 0.
  bool SkipZero() {
    // False at the end of the file, too, so callers that need a byte test for it themselves.
    if (rest_.empty() || rest_[0] != 0) return false;
    rest_ = rest_.subspan(1);
    return true;
  }
  ByteView TakeBytes(size_t count, const Message& failure) {
    if (rest_.size() < count) Fail(failure);
    const ByteView taken = rest_.first(count);
    rest_ = rest_.subspan(count);
    return taken;
  }
  uint8_t TakeByte(const Message& failure) { return TakeBytes(1, failure)[0]; }

  /// Four bytes, little-endian.
  template <class T>
  T TakeFixed(const Message& failure) {
    static_assert(sizeof(T) == 4 && std::endian::native == std::endian::little);
    T value;
    // Copied, since the four bytes may lie at an address that is not aligned for `T`.
    std::memcpy(&value, TakeBytes(4, failure).data(), 4);
    return value;
  }

  /// Seven bits a byte, the highest first; only the last byte has its top bit clear.
  uint32_t TakeVariableLength(const Message& failure) {
    // The bytes 0x81 0x00 give 1, then 1 * 128 + 0 = 128. The position moves only once the last
    // byte is found.
    uint32_t value = 0;
    for (size_t i = 0; i < rest_.size(); i++) {
      value = value << 7 | (rest_[i] & 0x7F);
      if (rest_[i] < 0x80) {
        rest_ = rest_.subspan(i + 1);
        return value;
      }
    }
    Log("not enough bytes for variable-length");
    Fail(failure);
  }

  /// How many entries a table has.
  uint32_t TakeTableSize(std::string_view kind) {
    const Message failure("invalid {0} table size", kind);
    if (rest_.size() < 4) Log("not enough bytes for dword");
    const auto count = TakeFixed<int32_t>(failure);
    if (count < 0) Fail(failure);
    return static_cast<uint32_t>(count);
  }
  /// A variable-length number below 2^31.
  uint32_t TakeLength(std::string_view kind) {
    const uint32_t length = TakeVariableLength({"unable to decode {0}", kind});
    if (static_cast<int32_t>(length) < 0) Fail({"invalid {0}", kind});
    return length;
  }
  /// From 0 to below `count`.
  uint32_t TakeIndex(std::string_view kind, size_t count) {
    const uint32_t index = TakeVariableLength({"unable to decode {0} index", kind});
    if (index >= count) FailOnIndex(kind, index, count);
    return index;
  }
  /// From 1 to `count`.
  uint32_t TakeReference(std::string_view kind, size_t count) {
    // References start at 1 because a cell uses 0 for empty; an empty table thus accepts none.
    const uint32_t reference = TakeVariableLength({"unable to decode {0} index", kind});
    if (reference == 0 || reference > count) FailOnIndex(kind, reference, count);
    return reference;
  }

 private:
  ByteView file_;
  ByteView rest_;
};

class Parser {
 public:
  // The tables take the file first. The reader and the sound texts then view that one copy, which
  // lives as long as a sheet holds the tables.
  explicit Parser(Bytes file)
      : tables_(std::make_shared<SheetTables>(std::move(file))), reader_(tables_->File) {}

  std::vector<std::shared_ptr<const Sheet>> Parse() {
    Step("invalid signature", [&] { ParseSignature(); });
    const int version = ParseVersion();
    Step("unable to parse string table", [&] { ParseStrings(); });
    Step("unable to parse integer table", [&] { ParseFixed("integer", ints_); });
    Step("unable to parse float table", [&] { ParseFixed("float", tables_->Floats); });
    Step("unable to parse string array table",
         [&] { ParseArrays("stringArray", "string", tables_->Strings, tables_->StringArrays); });
    // Older files go straight on to the sheet names. Their number arrays stay empty, so a filled
    // cell of such a type fails as out of range.
    if (version >= QvyFile::EXTRA_ARRAYS_VERSION) ParseNumberArrays();

    std::vector<std::string_view> names;
    Step("unable to parse sheet names", [&] { names = ParseSheetNames(); });
    std::vector<std::shared_ptr<const Sheet>> sheets;
    for (const std::string_view name : names) sheets.push_back(ParseSheet(name));
    ParseEnd();
    return sheets;
  }

 private:
  /// Runs a step. If it fails, logs `failure` after the step's own error, and fails, too.
  static void Step(const Message& failure, auto&& step) {
    // Nested steps log from the inside out: a wrong third byte logs "invalid third signature
    // byte", then "invalid signature".
    try {
      step();
    } catch (const Unreadable&) {
      Fail(failure);
    }
  }

  void ParseSignature() {
    const ByteView signature = reader_.TakeBytes(3, "not enough bytes for signature");
    constexpr const char* kPlaces[] = {"first", "second", "third"};
    for (size_t i = 0; i < 3; i++) {
      if (signature[i] != "QVY"[i]) Fail({"invalid {0} signature byte", kPlaces[i]});
    }
  }

  int ParseVersion() {
    constexpr int kNewest = QvyFile::MAX_SUPPORTED_VERSION;
    // Logged as -1 if the file ends before the version. A version that is too new logs two errors:
    // the comparison, then the number.
    int version = -1;
    try {
      version = reader_.TakeByte("not enough bytes for version");
      if (version > kNewest) FailWith("unsupported version {0} > {1}", version, kNewest);
    } catch (const Unreadable&) {
      FailWith("unsupported version: {0}", version);
    }
    return version;
  }

  void ParseStrings() {
    const uint32_t count = reader_.TakeTableSize("string");
    // Reserves no more than the rest of the file could fill, whatever the count says.
    tables_->Strings.reserve(std::min<size_t>(count, reader_.GetRest()));
    for (uint32_t i = 0; i < count; i++) {
      const uint32_t length = reader_.TakeLength("string length");
      const std::string_view text =
          AsText(reader_.TakeBytes(length, "not enough bytes for string"));
      // A sound text is a view into the file; a repaired one needs storage of its own, in
      // `Repaired`.
      tables_->Strings.push_back(
          Text::IsSound(text) ? text : tables_->Repaired.emplace_back(Text::Repair(text)));
    }
  }

  template <class T>
  void ParseFixed(std::string_view kind, std::vector<T>& table) {
    const uint32_t count = reader_.TakeTableSize(kind);
    // Each entry takes four bytes, so the rest of the file limits how many there can be.
    table.reserve(std::min<size_t>(count, reader_.GetRest() / sizeof(T)));
    for (uint32_t i = 0; i < count; i++) {
      table.push_back(reader_.TakeFixed<T>({"not enough bytes for {0}", kind}));
    }
  }

  /// `take` reads the next item of an array.
  template <class T>
  void ParseArrays(const std::string& kind, ListTable<T>& arrays, auto&& take) {
    const std::string length_kind = kind + " length";
    const uint32_t count = reader_.TakeTableSize(kind);
    for (uint32_t i = 0; i < count; i++) {
      const uint32_t length = reader_.TakeLength(length_kind);
      for (uint32_t j = 0; j < length; j++) arrays.Add(take());
      // Also ends an array of length 0, so that later arrays keep their numbers.
      arrays.EndList();
    }
  }
  /// Arrays of indexes into the table of `items`.
  template <class T>
  void ParseArrays(const std::string& kind, const std::string& item_kind,
                   const std::vector<T>& items, ListTable<T>& arrays) {
    const std::string index_kind = kind + " " + item_kind;
    // Indexes start at 0 here, unlike the references in cells. The item itself is stored, so
    // reading the array needs no second lookup.
    ParseArrays(kind, arrays, [&] { return items[reader_.TakeIndex(index_kind, items.size())]; });
  }

  void ParseNumberArrays() {
    // These numbers stand in the arrays themselves; the two other kinds hold indexes into tables.
    Step("unable to parse non-negative int array table", [&] {
      ParseArrays("nonNegativeIntArray", tables_->NonNegativeIntArrays, [&] {
        return static_cast<int32_t>(
            reader_.TakeVariableLength("unable to decode nonNegativeIntArray int"));
      });
    });
    Step("unable to parse raw int array table",
         [&] { ParseArrays("rawIntArray", "int", ints_, tables_->RawIntArrays); });
    Step("unable to parse float array table",
         [&] { ParseArrays("floatArray", "float", tables_->Floats, tables_->FloatArrays); });
  }

  std::vector<std::string_view> ParseSheetNames() {
    const uint32_t count = reader_.TakeLength("sheet count");
    std::vector<std::string_view> names;
    for (uint32_t i = 0; i < count; i++) {
      names.push_back(tables_->Strings[reader_.TakeIndex("sheet string", tables_->Strings.size())]);
    }
    return names;
  }

  std::shared_ptr<const Sheet> ParseSheet(std::string_view name) {
    std::vector<Sheet::ColumnInfo> columns;
    std::vector<uint32_t> cells;
    Step({"unable to parse sheet columns: {0}", name}, [&] { columns = ParseColumns(name); });
    Step({"unable to parse sheet cells: {0}", name}, [&] { cells = ParseCells(columns); });
    return std::make_shared<Sheet>(name, std::move(columns), std::move(cells), tables_);
  }

  std::vector<Sheet::ColumnInfo> ParseColumns(std::string_view sheet) {
    const uint32_t count = reader_.TakeLength("column count");
    std::vector<Sheet::ColumnInfo> columns;
    std::unordered_set<std::string_view> names;
    for (uint32_t i = 0; i < count; i++) {
      // The type is not tested here. An unknown one fails at its first cell that isn't 0, and
      // passes if there is none.
      const auto type = static_cast<CellType>(reader_.TakeByte("not enough bytes for column type"));
      const std::string_view name =
          tables_->Strings[reader_.TakeIndex("column string", tables_->Strings.size())];
      if (!names.insert(name).second) {
        FailWith("sheet {0} has two columns named {1}", sheet, name);
      }
      columns.push_back({name, type});
    }
    return columns;
  }

  std::vector<uint32_t> ParseCells(const std::vector<Sheet::ColumnInfo>& columns) {
    const uint32_t count = reader_.TakeLength("cell count");
    // Without columns the remainder would divide by 0. The multiple also lets the loop below end
    // exactly at `count`: 6 cells in 3 columns are two rows, while 7 would read two cells too
    // many.
    if (columns.empty() || count % columns.size() != 0) {
      FailWith("cell count {0} is not a multiple of column count {1}", count, columns.size());
    }
    std::vector<uint32_t> cells;
    cells.reserve(std::min<size_t>(count, reader_.GetRest()));
    while (cells.size() < count) {
      for (const Sheet::ColumnInfo& column : columns) cells.push_back(ParseCell(column.Type));
    }
    return cells;
  }

  uint32_t ParseCell(CellType type) {
    if (reader_.GetRest() == 0) Fail("not enough bytes for cell");
    // A first byte of 0 is an empty cell of whatever type, even an unknown one. A 0 spelled 0x80
    // 0x00 isn't caught here, and as a reference it fails in `TakeReference`.
    if (reader_.SkipZero()) return 0;
    switch (type) {
      case CellType::Boolean:
        return reader_.TakeByte("not enough bytes for bool cell");
      case CellType::NonNegativeInt:
        return reader_.TakeVariableLength("unable to decode non-negative int cell");
      case CellType::RawInt: {
        // Reference 1 is the first integer. The number itself goes into the cell, so 5 becomes 6,
        // 0 becomes 1 and -1 stays 0xFFFFFFFF, and `ints_` is not needed once the file is parsed.
        const int32_t value = ints_[reader_.TakeReference("raw int", ints_.size()) - 1];
        // 0 means an empty cell, so numbers from 0 on are stored increased by one.
        return static_cast<uint32_t>(value) + (value >= 0 ? 1 : 0);
      }
      case CellType::String:
        return ParseReference(type, tables_->Strings.size());
      case CellType::Float:
        return ParseReference(type, tables_->Floats.size());
      case CellType::StringArray:
        return ParseReference(type, tables_->StringArrays.GetCount());
      case CellType::NonNegativeIntArray:
        return ParseReference(type, tables_->NonNegativeIntArrays.GetCount());
      case CellType::RawIntArray:
        return ParseReference(type, tables_->RawIntArrays.GetCount());
      case CellType::FloatArray:
        return ParseReference(type, tables_->FloatArrays.GetCount());
    }
    // Only a type byte without a case above gets here.
    Fail("unsupported column type");
  }

  uint32_t ParseReference(CellType type, size_t count) {
    // Indexed by the value of `CellType`, so the names must keep its order. Those of Boolean,
    // NonNegativeInt and RawInt only hold places, since such cells are not read here.
    static constexpr const char* kKinds[] = {
        "cell String",    "cell Boolean",     "cell NonNegativeInt",      "cell RawInt",
        "cell Float",     "cell StringArray", "cell NonNegativeIntArray", "cell RawIntArray",
        "cell FloatArray"};
    return reader_.TakeReference(kKinds[static_cast<size_t>(type)], count);
  }

  void ParseEnd() {
    // The number of bytes after the final 0; -1 if that is missing.
    const int64_t rest = static_cast<int64_t>(reader_.GetRest()) - 1;
    // Called after the final byte was taken: with 100 bytes and the final 0 as the 98th, it gives
    // "2,98,100". If that byte is missing, it gives "-1,100,100".
    const auto describe = [&] {
      return Format("{0},{1},{2}", rest, reader_.GetPosition(), tables_->File.size());
    };
    try {
      if (reader_.TakeByte("not enough bytes for final byte") != 0) Fail("invalid final byte");
    } catch (const Unreadable&) {
      FailWith("unable to parse final byte {0}", describe());
    }
    if (reader_.GetRest() > 0) {
      Debug::LogWarning("QvyFile: trailing bytes found " + describe());
    }
  }

  // Stands before `reader_`, since members are built in this order and the reader views the file
  // in here.
  std::shared_ptr<SheetTables> tables_;
  std::vector<int32_t> ints_;
  Reader reader_;
};

}  // namespace

QvyFile::QvyFile(Bytes file) {
  if (file.size() > MAX_BYTES) {
    Debug::LogErrorFormat("QvyFile: {0} bytes are more than {1}", file.size(), MAX_BYTES);
    return;
  }
  try {
    // The parser ends with this line, and the sheets keep the tables alive. A failure skips the
    // assignment, so sheets read before it don't come out.
    sheets_ = Parser(std::move(file)).Parse();
  } catch (const Unreadable&) {
    return;  // The log has the reason.
  }
}

}  // namespace Pellix
