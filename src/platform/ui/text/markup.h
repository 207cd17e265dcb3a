#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/rendering/color32.h"

namespace Pellix::inline Platform {

/// From the character `First` on, the text has this colour, or the label's own if not `IsSet`.
struct TextTint {
  size_t First;
  bool IsSet;
  Color32 Value;
};

/// Splits `text` into the characters to show and, if `has_tags`, the colours that tags such as
/// "<color=#ff8000>…</color>" give them, in order. Two more digits set an opacity. Invalid tags are
/// shown as text. Replaces both lists.
void ReadMarkup(std::string_view text, bool has_tags, std::u32string& characters,
                std::vector<TextTint>& tints);

}  // namespace Pellix::inline Platform
