/*
 * Computes 32-bit hashes of texts, numbers and dates, with overflow wrapping around. UTF-8 texts
 * are hashed by their UTF-16 units, which `VisitUnits` passes on one at a time.
 */
#include "shared_support/hashes.h"

#include <array>
#include <bit>
#include <cmath>

#include "platform/text/text.h"

namespace Portway::SharedUtils {

using Pellix::Text;

namespace {

void VisitUnits(std::string_view text, auto&& visit) {
  while (!text.empty()) {
    const auto byte = static_cast<uint8_t>(text[0]);
    if (byte < 0x80) {
      text.remove_prefix(1);
      visit(byte);
      continue;
    }
    const char32_t character = Text::TakeCharacter(text);
    if (character < 0x10000) {
      visit(character);
    } else {
      // Makes a surrogate pair; 0xD7C0 is 0xD800 less 0x10000 >> 10. U+1F600 gives 0xD83D and
      // 0xDE00.
      visit(0xD7C0 + (character >> 10));
      visit(0xDC00 + (character & 0x3FF));
    }
  }
}

/// The first 256 odd primes.
constexpr std::array<uint32_t, 256> kPrimes = [] {
  std::array<uint32_t, 256> primes{};
  size_t count = 0;
  for (uint32_t number = 3; count < primes.size(); number += 2) {
    bool is_prime = true;
    for (size_t i = 0; i < count && is_prime; i++) is_prime = number % primes[i] != 0;
    if (is_prime) primes[count++] = number;
  }
  return primes;
}();

}  // namespace

int32_t StringHash(std::string_view text) {
  uint32_t hash = 0;
  VisitUnits(text, [&](uint32_t unit) { hash = hash * 31 + unit; });
  return static_cast<int32_t>(hash);
}

// A product ignores the order of the units, so "ab" and "ba" hash alike. Blanks are skipped, and
// units with the same low byte share a prime.
int32_t PlayerModelHash(std::string_view text) {
  uint32_t hash = 1;
  VisitUnits(text, [&](uint32_t unit) {
    const bool is_blank = unit <= ' ' || (unit >= 0x80 && Text::IsWhiteSpace(unit));
    if (!is_blank) hash *= kPrimes[unit & 0xFF];
  });
  return static_cast<int32_t>(hash);
}

int32_t FloatHash(float value) {
  // All NaNs get one hash, but 0.0 and -0.0 differ.
  return std::isnan(value) ? 0x7FC00000 : std::bit_cast<int32_t>(value);
}

int32_t DateHash(Pellix::DateTime date) {
  if (date == Pellix::DateTime()) return 0;
  const int64_t milliseconds = date.ToUnixMilliseconds();
  // Folds the upper half into the lower, so that both count.
  return static_cast<int32_t>(milliseconds ^ (milliseconds >> 32));
}

}  // namespace Portway::SharedUtils
