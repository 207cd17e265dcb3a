/*
 * Turns the text of a setting into a typed value. Vectors and colours go through ReadNumbers,
 * which gives either all numbers of the text or none, so the callers need only compare the count
 * before they assign. Lists are cut up by Split and then read entry by entry.
 */
#include "platform/blueprints/setting_value.h"

#include <charconv>

#include "platform/math/numbers.h"
#include "platform/text/text.h"

namespace Pellix::inline Platform {

bool SettingValue::Read(bool& value) const {
  if (Text != "true" && Text != "false") return false;
  value = Text == "true";
  return true;
}

bool SettingValue::Read(int32_t& value) const {
  return Numbers::ParseInt32(Text, value) == Numbers::ParseResult::Ok;
}
bool SettingValue::Read(uint32_t& value) const {
  return Numbers::ParseUInt32(Text, value) == Numbers::ParseResult::Ok;
}
bool SettingValue::Read(float& value) const {
  return Numbers::ParseFloat(Text, value) == Numbers::ParseResult::Ok;
}

bool SettingValue::Read(Vector2& value) const {
  const std::vector<float> numbers = ReadNumbers(2);
  if (numbers.size() == 2) value = {numbers[0], numbers[1]};
  return numbers.size() == 2;
}
bool SettingValue::Read(Vector3& value) const {
  const std::vector<float> numbers = ReadNumbers(3);
  if (numbers.size() == 3) value = {numbers[0], numbers[1], numbers[2]};
  return numbers.size() == 3;
}
bool SettingValue::Read(Vector4& value) const {
  const std::vector<float> numbers = ReadNumbers(4);
  if (numbers.size() == 4) value = {numbers[0], numbers[1], numbers[2], numbers[3]};
  return numbers.size() == 4;
}
bool SettingValue::Read(Color& value) const {
  if (Text.size() == 7 && Text[0] == '#') {
    uint32_t digits = 0;
    const char* end = Text.data() + Text.size();
    // Parsing stops at the first character that isn't a hexadecimal digit, so all six are valid
    // only if it reached the end. "#ff8000" gives 255, 128 and 0, which become 1, about 0.5 and 0.
    if (std::from_chars(Text.data() + 1, end, digits, 16).ptr != end) return false;
    const auto get = [&](int shift) { return static_cast<float>(digits >> shift & 255) / 255; };
    value = {get(16), get(8), get(0), 1};
    return true;
  }
  const std::vector<float> numbers = ReadNumbers(4);
  if (numbers.size() < 3) return false;
  value = {numbers[0], numbers[1], numbers[2], numbers.size() == 4 ? numbers[3] : 1};
  return true;
}

std::vector<float> SettingValue::ReadNumbers(size_t most) const {
  std::vector<float> numbers;
  std::string_view rest = Text::Trim(Text);
  while (!rest.empty()) {
    // Without a further blank, find returns npos, and the minimum turns that into the end of the
    // text. Trimming the rest lets several blanks count as one.
    const size_t end = std::min(rest.find(' '), rest.size());
    float number = 0;
    if (numbers.size() == most ||
        Numbers::ParseFloat(rest.substr(0, end), number) != Numbers::ParseResult::Ok) {
      return {};
    }
    numbers.push_back(number);
    rest = Text::Trim(rest.substr(end));
  }
  return numbers;
}

// "wood, brass" gives "wood" and "brass"; an empty text gives no entries. The entries are views
// into Text and must not outlive it.
std::vector<std::string_view> SettingValue::Split() const {
  std::vector<std::string_view> entries;
  std::string_view rest = Text;
  while (!rest.empty()) entries.push_back(Text::Trim(Text::TakeUpTo(rest, ',')));
  return entries;
}

}  // namespace Pellix::inline Platform
