#pragma once

#include <cstdint>
#include <string>

namespace Pellix::inline Platform {

/// A number as decimal digits, for texts whose rounding must not depend on binary fractions.
class Decimal {
 public:
  // Keep 7 significant digits of a float and 15 of a double: the rest is noise of the conversion.
  explicit Decimal(float value);
  explicit Decimal(double value);
  Decimal(uint64_t magnitude, bool negative);

  /// Rounds to `digits` after the point, halves away from zero. A zero loses its sign.
  void Round(int digits);

  struct Layout {
    int MinInteger = 1;    // Digits before the point, at least.
    int MinFraction = 0;   // Digits after the point, at least.
    bool Grouped = false;  // "," between groups of three.
  };
  std::string ToText(const Layout& layout) const;

 private:
  Decimal(double value, int significant_digits);

  std::string digits_;  // Without leading or trailing zeros; empty for zero.
  int point_ = 0;       // The decimal point's index in `digits_`; may lie beyond either end.
  bool negative_ = false;
};

}  // namespace Pellix::inline Platform
