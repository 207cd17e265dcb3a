/*
 * Turns numbers into a string of significant digits and the place of the point, so that rounding
 * and layout work on decimal text alone. The constructors strip trailing zeros, `Round` shortens
 * the digits, and `ToText` fills in the zeros that the layout or the point's place demands.
 */
#include "platform/text/decimal.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <string_view>

namespace Pellix::inline Platform {

Decimal::Decimal(float value) : Decimal(double{value}, 7) {}
Decimal::Decimal(double value) : Decimal(value, 15) {}

Decimal::Decimal(double value, int significant_digits) : negative_(std::signbit(value)) {
  // Zero, infinities and NaN leave `digits_` empty and are thus written as zero.
  if (value == 0 || !std::isfinite(value)) return;
  char buffer[32];
  // One digit stands before the point, hence the precision of one less. With 7 digits, 123.45
  // gives "1.234500e+02", which ends as digits "12345" and point 3.
  const char* end = std::to_chars(buffer, buffer + sizeof buffer, std::abs(value),
                                  std::chars_format::scientific, significant_digits - 1)
                        .ptr;
  const std::string_view text(buffer, end);
  const size_t exponent = text.find('e');
  digits_ = text[0];
  digits_ += text.substr(2, exponent - 2);
  digits_.erase(digits_.find_last_not_of('0') + 1);
  std::string_view power = text.substr(exponent + 1);
  // `std::from_chars` does not accept a leading plus sign.
  if (power.starts_with('+')) power.remove_prefix(1);
  std::from_chars(power.data(), power.data() + power.size(), point_);
  point_++;
}

Decimal::Decimal(uint64_t magnitude, bool negative)
    : digits_(std::to_string(magnitude)), negative_(negative) {
  point_ = static_cast<int>(digits_.size());
  // For zero nothing but "0" is found, `npos + 1` wraps to 0, and the whole string is erased.
  digits_.erase(digits_.find_last_not_of('0') + 1);
}

void Decimal::Round(int digits) {
  const int kept = point_ + digits;
  if (kept < static_cast<int>(digits_.size())) {
    // A negative `kept` means that even the first digit lies below the rounding place, so the
    // result is zero.
    const bool up = kept >= 0 && digits_[kept] >= '5';
    digits_.resize(std::max(kept, 0));
    if (up) {
      while (!digits_.empty() && digits_.back() == '9') digits_.pop_back();
      // The carry ran through all digits: 9.996 rounded to 2 places keeps "999", which becomes "1"
      // with the point moved from 1 to 2, so 10.
      if (digits_.empty()) {
        digits_ = "1";
        point_++;
      } else {
        digits_.back()++;
      }
    }
    digits_.erase(digits_.find_last_not_of('0') + 1);
  }
  if (digits_.empty()) negative_ = false;
}

std::string Decimal::ToText(const Layout& layout) const {
  const int count = static_cast<int>(digits_.size());
  // Places outside the stored digits read as zero, which fills both 1200, stored as "12", and the
  // gap in 0.05, stored as "5" with point -1.
  const auto digit_at = [&](int place) {
    return place >= 0 && place < count ? digits_[place] : '0';
  };
  std::string text = negative_ && count > 0 ? "-" : "";
  const int integer = count == 0 ? 0 : std::max(point_, 0);
  const int width = std::max(integer, layout.MinInteger);
  for (int i = width; i > 0; i--) {
    text += i > integer ? '0' : digit_at(point_ - i);
    // `i` counts the integer digits still to come, including this one: in 1234 the comma follows
    // the first digit, at `i` = 4.
    if (layout.Grouped && i > 1 && i % 3 == 1) text += ',';
  }
  const int fraction = std::max(count == 0 ? 0 : count - point_, layout.MinFraction);
  if (fraction > 0) text += '.';
  for (int i = 0; i < fraction; i++) text += digit_at(point_ + i);
  return text;
}

}  // namespace Pellix::inline Platform
