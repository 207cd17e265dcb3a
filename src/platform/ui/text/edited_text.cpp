/*
 * Edits a text as UTF-32, where each position is one code point, and rebuilds the UTF-8 form after
 * each change, so that both hold the same text. Typing and deleting both go through `Replace`,
 * which also drops the selection.
 */
#include "platform/ui/text/edited_text.h"

#include "platform/text/text.h"

namespace Pellix::inline Platform {

static std::string ToUtf8(std::u32string_view characters) {
  std::string text;
  for (const char32_t character : characters) Text::AppendUtf8(text, character);
  return text;
}

void EditedText::Set(std::string_view text) {
  text_ = text;
  characters_.clear();
  for (std::string_view rest = text_; !rest.empty();) characters_ += Text::TakeCharacter(rest);
  caret_ = anchor_ = characters_.size();
}

std::string EditedText::GetMarked() const {
  return ToUtf8(std::u32string_view(characters_).substr(GetFirstMarked(), GetMarkedCount()));
}

void EditedText::MoveTo(size_t place, bool marks) {
  caret_ = std::min(place, characters_.size());
  if (!marks) anchor_ = caret_;
}

void EditedText::MoveBy(int direction, bool marks) {
  // With characters 2 to 5 marked, right leads to 5 and left to 2.
  if (!marks && GetMarkedCount() > 0) {
    return MoveTo(GetFirstMarked() + (direction > 0 ? GetMarkedCount() : 0), marks);
  }
  // The `max` keeps a caret at 0 from wrapping around; `MoveTo` stops it at the other end.
  MoveTo(direction > 0 ? caret_ + 1 : std::max<size_t>(caret_, 1) - 1, marks);
}

void EditedText::Replace(std::u32string_view characters) {
  const size_t first = GetFirstMarked();
  characters_.replace(first, GetMarkedCount(), characters);
  text_ = ToUtf8(characters_);
  caret_ = anchor_ = first + characters.size();
}

void EditedText::Erase(int direction) {
  // Marks the neighbour, so that `Replace` deletes it. At the edge of the text nothing gets
  // marked, and the text stays as it is.
  if (GetMarkedCount() == 0) MoveBy(direction, /*marks=*/true);
  Replace({});
}

}  // namespace Pellix::inline Platform
