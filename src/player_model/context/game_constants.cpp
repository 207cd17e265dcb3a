/*
 * Reads typed constants from the content's texts and finds the texts that don't fit their type.
 * Each type has a `Read` overload, which both the getters and the fault search use, so they agree
 * on what is valid. The getters turn a failed read into a default without reporting it, while
 * `FindFaults` goes through all constants and describes the failures.
 */
#include "player_model/context/game_constants.h"

#include <cmath>
#include <limits>

#include "content/content_database.h"
#include "content/schema/device_sheets.h"
#include "platform/math/numbers.h"
#include "platform/text/format.h"
#include "platform/text/text.h"
#include "player_model/context/shared_context.h"
#include "shared_support/texts.h"

namespace Vantor::TarvoShared {

using Pellix::ContentDatabase;
using Pellix::Numbers;
using Pellix::Text;

std::span<const GameConstants::AnyConstant> GameConstants::GetAllRules() {
// Here each macro leaves only the constant's name, so including the list yields the elements of
// the array. The header uses the same list to define the constants.
#define VANTOR_NUMBER(key) key,
#define VANTOR_FRACTION(key) key,
#define VANTOR_FLAG(key) key,
#define VANTOR_TEXT(key) key,
  static constexpr AnyConstant kAll[] = {
#include "player_model/context/game_constants.inc"
      EXAMPLE_MANUAL_VALUE};
#undef VANTOR_NUMBER
#undef VANTOR_FRACTION
#undef VANTOR_FLAG
#undef VANTOR_TEXT
  return kAll;
}

// These functions return what is wrong with the text, and only set `value` if nothing is.

static std::string_view Read(std::string_view text, int32_t& value) {
  return Numbers::ParseInt32(text, value) == Numbers::ParseResult::Ok ? "" : "is no whole number";
}

static std::string_view Read(std::string_view text, float& value) {
  // Parsed into a local first, since "nan" may parse well and is refused only by the check for
  // finite numbers.
  float number = 0;
  if (Numbers::ParseFloat(text, number) != Numbers::ParseResult::Ok || !std::isfinite(number)) {
    return "is no number";
  }
  value = number;
  return "";
}

static std::string_view Read(std::string_view text, bool& value) {
  text = Text::Trim(text);
  const bool is_true = Text::EqualsIgnoreCase(text, "true");
  if (!is_true && !Text::EqualsIgnoreCase(text, "false")) return "is neither true nor false";
  value = is_true;
  return "";
}

// Any text is valid, even an empty one. The result is a view of the same characters, not a copy.
static std::string_view Read(std::string_view text, std::string_view& value) {
  value = text;
  return "";
}

// The constant only selects the type `T` and thereby the overload of `Read`; its key and default
// play no part, and the value read is dropped.
std::string_view GameConstants::FindFault(const AnyConstant& constant, std::string_view text) {
  return std::visit(
      [&]<class T>(const Constant<T>&) {
        T value = {};
        return Read(text, value);
      },
      constant);
}

static std::string_view GetText(const ContentDatabase& content, std::string_view key) {
  return content.GetString(key, GameConstantsColumnId::Value, "");
}

std::vector<std::string> GameConstants::FindFaults(const ContentDatabase& content) {
  std::vector<std::string> faults;
  for (const AnyConstant& constant : GetAllRules()) {
    const std::string_view key = std::visit([](const auto& typed) { return typed.Key; }, constant);
    const std::string_view text = GetText(content, key);
    if (const std::string_view fault = FindFault(constant, text); !fault.empty()) {
      faults.push_back(Pellix::Format("Sheet GameConstants Row {0} Column Value: \"{1}\" {2}", key,
                                      text, fault));
    }
  }
  return faults;
}

namespace ConstantUtils {

template <class T>
T Get(const ContentDatabase& content, const Constant<T>& constant) {
  // Starts at zero, so a failed read looks like a zero value and both give the default. With a
  // default of 123, "600s" and "0" give 123, and " -7" gives -7.
  T value = {};
  Read(GetText(content, constant.Key), value);
  return value == T{} ? constant.Default : value;
}

template <class T>
T Get(const Constant<T>& constant) {
  return Get(GetContent(), constant);
}

// The templates are defined in this file, so other files can link only the types instantiated
// here. A new type of constant needs an entry below and its own `Read`.
#define VANTOR_READERS(T)                                     \
  template T Get(const ContentDatabase&, const Constant<T>&); \
  template T Get(const Constant<T>&);
PELLIX_FOR_EACH(VANTOR_READERS, int32_t, float, bool, std::string_view)
#undef VANTOR_READERS

int32_t GetPrice(const Constant<int32_t>& constant) {
  // Starts at -1 to tell a failed read from a real price of 0: "0" stays free, while "600s" leaves
  // -1 and becomes the maximum. `Get` would mix the two up, and its default is not used here.
  int32_t price = -1;
  Read(GetText(GetContent(), constant.Key), price);
  return price < 0 ? std::numeric_limits<int32_t>::max() : price;
}

std::vector<std::string> GetList(const Constant<std::string_view>& constant) {
  const std::string_view text = Get(constant);
  if (text.empty()) return {};
  return Portway::SharedUtils::Split(text, ',');
}

}  // namespace ConstantUtils
}  // namespace Vantor::TarvoShared
