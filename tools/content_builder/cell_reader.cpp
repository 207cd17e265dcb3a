/*
 * Turns the text of a cell into a typed value. The text is split or unescaped first, then read by
 * the column's value type, and texts are also checked by what the column means. Each failed check
 * goes through one method that reports against the cell's name and returns, so reading goes on
 * with whatever value there is. References to other rows are only collected here.
 */
#include "cell_reader.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "content/schema/sheet_id.h"
#include "core/utils/string_utils.h"
#include "platform/math/numbers.h"
#include "platform/text/format.h"
#include "shared_support/dates.h"
#include "shared_support/formula/expression.h"
#include "source_table.h"

namespace Vantor {

using Pellix::Numbers;
using Cell = Pellix::SheetSource::Cell;
using Meaning = Pellix::ColumnType::Meaning;
using Value = Pellix::ColumnType::Value;

/// Stricter than the game's reader, which reads ".5" as 5 ms.
static bool IsDate(std::string_view text) {
  // A 0 stands for any digit, other characters for themselves. Texts of another length never
  // match, so "2030-1-01T00:00:00.000" fails.
  constexpr std::string_view kForm = "0000-00-00T00:00:00.000";
  const auto fits = [](char c, char form) {
    return form == '0' ? c >= '0' && c <= '9' : c == form;
  };
  if (!std::ranges::equal(text, kForm, fits)) return false;
  try {
    Portway::SharedUtils::ParseDate(text);
    return true;
  } catch (const Pellix::Exception&) {
    return false;  // No such day.
  }
}

Cell CellReader::Read(std::string_view text) const {
  // A plain cell becomes a vector of one, since the readers take texts[0] without a check.
  return ReadValues(type_->IsList ? SplitList(text) : std::vector{Unescape(text)});
}

Cell CellReader::ReadEntry(std::string_view text) const {
  if (!text.empty()) return ReadValues({Unescape(text)});
  // The empty text bypasses ReadString, which would refuse it in a column of dates.
  return type_->Holds == Value::String ? std::vector{std::string()} : ReadValues({"0"});
}

// A plain cell gives a bare T and a list a vector of T, so the type inside the result tells the
// two apart. Only a list may have no texts.
template <class T>
Cell CellReader::ReadEach(const std::vector<std::string>& texts,
                          T (CellReader::*read)(const std::string&) const) const {
  if (!type_->IsList) return (this->*read)(texts[0]);
  std::vector<T> values;
  values.reserve(texts.size());
  for (const std::string& text : texts) values.push_back((this->*read)(text));
  return values;
}

Cell CellReader::ReadValues(const std::vector<std::string>& texts) const {
  switch (type_->Holds) {
    case Value::Bool:
      // Only the first text is read, whatever IsList says.
      return ReadBool(texts[0]);
    case Value::Int:
      return ReadEach(texts, &CellReader::ReadInt);
    case Value::Float:
      return ReadEach(texts, &CellReader::ReadFloat);
    case Value::String:
      break;
  }
  return ReadEach(texts, &CellReader::ReadString);
}

int32_t CellReader::ReadInt(const std::string& text) const {
  int32_t value = 0;
  const Numbers::ParseResult result = Numbers::ParseInt32(text, value);
  if (result == Numbers::ParseResult::BadFormat) Refuse(text, "is no whole number");
  // Outside of lists, files may store a number plus 1, since 0 means an empty cell.
  const bool has_room = type_->IsList || value < std::numeric_limits<int32_t>::max();
  // In a plain cell 2147483647 is refused although it parses, while a list accepts it.
  if (result == Numbers::ParseResult::OutOfRange || !has_room) {
    Refuse(text, "does not fit into 32 bits");
  }
  return value;
}

float CellReader::ReadFloat(const std::string& text) const {
  float value = 0;
  // Parsing alone is not enough, since infinity and NaN are floats too.
  if (Numbers::ParseFloat(text, value) != Numbers::ParseResult::Ok || !std::isfinite(value)) {
    Refuse(text, "is no number");
  }
  return value;
}

// The case matters: "True" is refused and then read as false.
bool CellReader::ReadBool(const std::string& text) const {
  if (text != "true" && text != "false") Refuse(text, "is neither true nor false");
  return text == "true";
}

// Returns the text unchanged whatever the checks find; the meaning only decides which check runs.
std::string CellReader::ReadString(const std::string& text) const {
  switch (type_->Means) {
    case Meaning::Plain:
      break;
    case Meaning::RowUid:
      references_->Add(*name_, *type_, text);
      break;
    case Meaning::TextId:
      references_->Add(*name_, Pellix::ColumnTypes::RowOf(StringsSheetId::Strings), text);
      break;
    case Meaning::Word:
      CheckWord(text);
      break;
    case Meaning::Date:
      // In a list, "0" means no date.
      if (!IsDate(text) && !(type_->IsList && text == "0")) {
        Refuse(text, "is no date like 2030-12-31T23:59:59.000");
      }
      break;
    case Meaning::Formula:
      CheckFormula(text);
      break;
  }
  return text;
}

void CellReader::CheckWord(const std::string& text) const {
  const std::vector<std::string> words(type_->Words.begin(), type_->Words.end());
  if (std::ranges::find(words, text) != words.end()) return;
  Refuse(text, "is none of " + Pellix::StringUtils::ListToString(words, ", "));
}

void CellReader::CheckFormula(const std::string& text) const {
  try {
    // The result is dropped. The formula is evaluated once, without a context, and fails only if
    // this throws.
    Portway::Expression(text, nullptr).Evaluate();
  } catch (const Pellix::Exception& e) {
    name_->Report(e.what(), *problems_);
  }
}

void CellReader::Refuse(std::string_view text, std::string_view verdict) const {
  name_->Report(Pellix::Format("\"{0}\" {1}", text, verdict), *problems_);
}

}  // namespace Vantor
