/*
 * Walks through the text once, taking off either a whole tag or one character at a time. Opening
 * tags push their colour on a stack and closing tags pop it, so colours can nest; both note a tint
 * at the number of characters collected so far.
 */
#include "platform/ui/text/markup.h"

#include <optional>

#include "platform/math/numbers.h"
#include "platform/text/text.h"

namespace Pellix::inline Platform {

namespace {

constexpr std::string_view kOpening = "<color=#";
constexpr std::string_view kLongestTag = "<color=#rrggbbaa>";
constexpr std::string_view kClosing = "</color>";

/// None unless `digits` are "rrggbb" or "rrggbbaa".
std::optional<Color32> ReadColor(std::string_view digits) {
  uint32_t value = 0;
  const bool is_sound = (digits.size() == 6 || digits.size() == 8) &&
                        digits.find_first_not_of("0123456789abcdefABCDEF") == digits.npos &&
                        Numbers::ParseHex(digits, value) == Numbers::ParseResult::Ok;
  if (!is_sound) return std::nullopt;
  // Six digits get full opacity: "ff8000" becomes 0xFF8000FF.
  if (digits.size() == 6) value = value << 8 | 255;
  const auto byte = [&](int shift) { return static_cast<uint8_t>(value >> shift & 255); };
  return Color32(byte(24), byte(16), byte(8), byte(0));
}

}  // namespace

void ReadMarkup(std::string_view text, bool has_tags, std::u32string& characters,
                std::vector<TextTint>& tints) {
  characters.clear();
  tints.clear();
  // Static to keep its memory between calls, so two threads must not run this at once.
  static std::vector<Color32> open;
  open.clear();
  while (!text.empty()) {
    if (has_tags && text.starts_with(kOpening)) {
      // Looks no further than the longest valid tag reaches, which is 17 characters.
      const size_t end = text.substr(0, kLongestTag.size()).find('>');
      const auto color = end == text.npos
                             ? std::nullopt
                             : ReadColor(text.substr(kOpening.size(), end - kOpening.size()));
      if (color) {
        open.push_back(*color);
        tints.push_back({characters.size(), true, *color});
        text.remove_prefix(end + 1);
        continue;
      }
    }
    // Without an open tag, a closing one is shown as text.
    if (!open.empty() && text.starts_with(kClosing)) {
      open.pop_back();
      // Back to the enclosing colour, or to the label's own after the outermost tag.
      tints.push_back({characters.size(), !open.empty(), open.empty() ? Color32() : open.back()});
      text.remove_prefix(kClosing.size());
      continue;
    }
    const char32_t character = Text::TakeCharacter(text);
    if (character != '\r') characters.push_back(character == '\t' ? ' ' : character);
  }
}

}  // namespace Pellix::inline Platform
