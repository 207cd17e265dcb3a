#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "content/schema.h"
#include "content/sheet_writer.h"
#include "problems.h"
#include "references.h"

namespace Vantor {

/// Checks one cell against the type of its column. A mismatch is a problem, but still gives a value
/// of the right type, so that more problems can be found.
class CellReader {
 public:
  /// All arguments must outlive this.
  CellReader(const Pellix::ColumnType* type, const CellName* name, References* references,
             Problems* problems)
      : type_(type), name_(name), references_(references), problems_(problems) {}

  /// `text`: the cell as it is written, with its escapes.
  Pellix::SheetSource::Cell Read(std::string_view text) const;
  /// Reads a list with one entry. An empty `text` gives an empty text or 0, and is never refused.
  Pellix::SheetSource::Cell ReadEntry(std::string_view text) const;

 private:
  /// `texts`: the entries of a list, or a plain cell's only text.
  Pellix::SheetSource::Cell ReadValues(const std::vector<std::string>& texts) const;
  template <class T>
  Pellix::SheetSource::Cell ReadEach(const std::vector<std::string>& texts,
                                     T (CellReader::*read)(const std::string&) const) const;
  int32_t ReadInt(const std::string& text) const;
  float ReadFloat(const std::string& text) const;
  bool ReadBool(const std::string& text) const;
  std::string ReadString(const std::string& text) const;
  void CheckWord(const std::string& text) const;
  void CheckFormula(const std::string& text) const;
  /// `verdict` follows the text in the message: "is no number".
  void Refuse(std::string_view text, std::string_view verdict) const;

  const Pellix::ColumnType* type_;
  const CellName* name_;
  References* references_;
  Problems* problems_;
};

}  // namespace Vantor
