/*
 * Looks up how a language groups digits, reads the machine's locale from the environment and
 * formats whole numbers with a culture's separator.
 */
#include "platform/text/culture.h"

#include <algorithm>
#include <cstdlib>
#include <iterator>

namespace Pellix::inline Platform {

constexpr std::string_view kNoBreakSpace = "\u00A0";

// The first entry doubles as the fallback of `Find`, so "en-US" must stay in front.
const Culture Culture::CULTURES[] = {
    {"en-US", ","},           {"zh-CN", ","},           {"zh-TW", ","}, {"ja-JP", ","},
    {"ko-KR", ","},           {"de-DE", "."},           {"it-IT", "."}, {"pt-BR", "."},
    {"fr-FR", kNoBreakSpace}, {"ru-RU", kNoBreakSpace},
};

const Culture& Culture::Find(std::string_view locale) {
  const auto* found = std::find_if(std::begin(CULTURES), std::end(CULTURES),
                                   [&](const Culture& culture) { return culture.name_ == locale; });
  return found == std::end(CULTURES) ? CULTURES[0] : *found;
}

std::string Culture::GetDeviceLocale() {
  for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
    const char* value = std::getenv(name);
    if (!value || !*value) continue;
    // "C" and "POSIX" are no languages, and an encoding may follow, as in "en_US.UTF-8".
    const std::string_view locale = value;
    // The first variable that is not empty decides: "de_DE.UTF-8" gives "de_DE", and "C" gives an
    // empty result without a look at the remaining ones.
    return std::string(locale.find('_') == locale.npos ? "" : locale.substr(0, locale.find('.')));
  }
  return "";
}

std::string Culture::FormatGrouped(int64_t number) const {
  const std::string digits = std::to_string(number);
  const size_t sign = number < 0 ? 1 : 0;
  std::string text;
  for (size_t i = 0; i < digits.size(); i++) {
    // Counts from the right, so -1234567 becomes "-1,234,567" with a comma. Comparing with `sign`
    // prevents "-,123,456".
    if (i > sign && (digits.size() - i) % 3 == 0) text += group_separator_;
    text += digits[i];
  }
  return text;
}

}  // namespace Pellix::inline Platform
