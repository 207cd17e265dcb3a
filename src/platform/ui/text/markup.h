#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/rendering/color32.h"

namespace Pellix::inline Platform {

/// A colour that a text asks for, from a character on; unset where the label's own begins again.
struct TextTint {
  size_t First;
  bool IsSet;
  Color32 Value;
};

/// Takes `text` apart: the characters to be shown and, if it has tags such as
/// "<color=#ff8000>…</color>", the colours that they give, in order; an opacity may follow the
/// blue. What is no sound tag is shown as it stands. Both lists are replaced.
void ReadMarkup(std::string_view text, bool has_tags, std::u32string& characters,
                std::vector<TextTint>& tints);

}  // namespace Pellix::inline Platform
