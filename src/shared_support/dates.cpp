#include "shared_support/dates.h"

#include <array>

#include "core/utils/string_utils.h"
#include "platform/system/exception.h"
#include "platform/text/format.h"
#include "shared_support/integers.h"

namespace Portway::SharedUtils {

using Pellix::ArgumentException;
using Pellix::DateTime;

/// Reads the numbers of "yyyy-MM-ddTHH:mm:ss.fff" without allocating memory, since the shop reads
/// hundreds of dates at once. None if the text has any other form.
static std::optional<std::array<int, 7>> ReadUsualForm(std::string_view text) {
  constexpr std::string_view kForm = "0000-11-22T33:44:55.666";
  if (text.size() != kForm.size()) return std::nullopt;
  std::array<int, 7> numbers = {};
  for (size_t i = 0; i < kForm.size(); i++) {
    const char place = kForm[i];
    const bool is_digit = text[i] >= '0' && text[i] <= '9';
    const bool should_be_digit = place >= '0' && place <= '9';
    if (should_be_digit ? !is_digit : text[i] != place) return std::nullopt;
    if (should_be_digit) numbers[place - '0'] = numbers[place - '0'] * 10 + (text[i] - '0');
  }
  return numbers;
}

DateTime ParseDate(std::optional<std::string_view> text) {
  if (!text) return {};
  if (const auto numbers = ReadUsualForm(*text)) {
    const auto [year, month, day, hours, minutes, seconds, milliseconds] = *numbers;
    return MoveDate(DateTime(year, month, day),
                    ((hours * 60 + minutes) * 60 + seconds) * 1000 + milliseconds,
                    DateTime::TICKS_PER_MILLISECOND);
  }
  const auto split = [&](std::string_view part, std::string_view separator, size_t count) {
    auto pieces = Pellix::StringUtils::StringToList(part, separator);
    if (pieces.size() == count) return pieces;
    throw ArgumentException(Pellix::Format("Date format is incorrect {0}", *text));
  };
  const auto halves = split(*text, "T", 2);
  const auto day = split(halves[0], "-", 3);
  const auto time = split(halves[1], ":", 3);
  const auto seconds = split(time[2], ".", 2);

  const DateTime midnight(Parse(day[0]), Parse(day[1]), Parse(day[2]));
  // The sum wraps at 32 bits, as on the backend.
  const auto number = [](const std::string& part) { return static_cast<uint32_t>(Parse(part)); };
  const uint32_t milliseconds = number(time[0]) * 3'600'000 + number(time[1]) * 60'000 +
                                number(seconds[0]) * 1000 + number(seconds[1]);
  return MoveDate(midnight, static_cast<int32_t>(milliseconds), DateTime::TICKS_PER_MILLISECOND);
}

int64_t ParseEpoch(std::optional<std::string_view> text) {
  return ParseDate(text).ToUnixMilliseconds();
}

int64_t ParseCmsDateString(std::optional<std::string_view> text) {
  try {
    return text ? ParseDate(text).ToUnixSeconds() : 0;
  } catch (const ArgumentException&) {
    return 0;
  }
}

DateTime DateFromMilliseconds(int64_t milliseconds) {
  return MoveDate(DateTime(1970, 1, 1), milliseconds, DateTime::TICKS_PER_MILLISECOND);
}

DateTime MoveDate(DateTime date, int64_t count, int64_t ticks) {
  static const DateTime kLast = DateTime(9999, 12, 31).AddTicks(DateTime::TICKS_PER_DAY - 1);
  int64_t distance = 0;
  int64_t moved = 0;
  if (__builtin_mul_overflow(count, ticks, &distance) ||
      __builtin_add_overflow(date.GetTicks(), distance, &moved) || moved < 0 ||
      moved > kLast.GetTicks()) {
    throw ArgumentException("The date lies outside the years 1 to 9999");
  }
  return DateTime(moved);
}

}  // namespace Portway::SharedUtils

namespace Portway::DateTimeExtensions {

int64_t GetTime(Pellix::DateTime date) { return date.ToUnixSeconds() * 1000; }

}  // namespace Portway::DateTimeExtensions
