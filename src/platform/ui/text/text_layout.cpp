/*
 * Turns a text into positioned glyphs in three steps: `SetText` shapes it once in ems, `Arrange`
 * breaks the glyphs into lines for a size and width, and `Place` gives each glyph a pen position
 * in a rectangle. The caret functions read these positions, so they need all three. Glyphs refer
 * to characters by index and lines to ranges of glyphs; a newline has a glyph of its own, which
 * belongs to no line.
 */
#include "platform/ui/text/text_layout.h"

#include <algorithm>
#include <cmath>

#include "platform/ui/text/font.h"
#include "platform/ui/text/line_breaks.h"

namespace Pellix::inline Platform {

// The anchors count row by row from the top: `MiddleRight` is 5, so column 2 and row 1 give (1,
// 0.5).
Vector2 GetPointOf(TextAnchor anchor) {
  const int column = static_cast<int>(anchor) % 3;
  const int row = static_cast<int>(anchor) / 3;
  return {static_cast<float>(column) * 0.5F, 1 - static_cast<float>(row) * 0.5F};
}

void TextLayout::SetText(std::string_view text, const Font& font, bool has_markup) {
  ReadMarkup(text, has_markup, characters_, tints_);
  const FontFace* main_face = font.GetMainFace();
  ascent_ = main_face ? main_face->GetAscent() : 1;
  line_height_ = main_face ? main_face->GetLineHeight() : 1.2F;

  glyphs_.clear();
  static std::vector<ShapedGlyph> shaped;
  for (size_t first = 0; first < characters_.size();) {
    const FontFace* face = font.FindFace(characters_[first]);
    size_t end = first + 1;
    if (characters_[first] == '\n' || !face) {
      shaped.assign(1, {0, static_cast<uint32_t>(first), face ? 0 : 0.6F, 0, 0});
    } else {
      // Blanks join the run whatever face has them, so that they don't split the text into smaller
      // runs.
      while (end < characters_.size() && characters_[end] != '\n' &&
             (IsBreakingSpace(characters_[end]) || font.FindFace(characters_[end]) == face)) {
        end++;
      }
      shaped.clear();
      face->Shape(characters_, first, end, Font::GetLanguage(), shaped);
    }
    for (const ShapedGlyph& glyph : shaped) {
      const size_t before = glyphs_.empty() ? 0 : glyphs_.back().Shape.Character;
      const bool can_break =
          before != glyph.Character &&
          CanBreakBetween(characters_[glyph.Character - 1], characters_[glyph.Character]);
      const char32_t character = characters_[glyph.Character];
      const bool is_blank = character == '\n' || IsBreakingSpace(character);
      glyphs_.push_back({face, glyph, can_break, is_blank, {}});
    }
    first = end;
  }
}

// Blanks count only once something visible follows them, so those at the end don't shift centred
// text or make it too wide.
void TextLayout::AddLine(size_t first, size_t end) {
  float width = 0;
  float width_with_blanks = 0;
  for (size_t i = first; i < end; i++) {
    width_with_blanks += glyphs_[i].Shape.Advance * font_size_;
    if (!glyphs_[i].IsBlank) width = width_with_blanks;
  }
  lines_.push_back({first, end, width, {}});
}

void TextLayout::Arrange(float font_size, float width) {
  font_size_ = font_size;
  has_broken_word_ = false;
  lines_.clear();
  // A text that was measured at exactly this width must fit in spite of rounding.
  const float limit = width * 1.0001F + 0.001F;
  size_t first = 0;
  size_t last_break = 0;
  float x = 0;
  for (size_t i = 0; i < glyphs_.size(); i++) {
    const Glyph& glyph = glyphs_[i];
    if (IsNewLine(glyph)) {
      AddLine(first, i);
      first = last_break = i + 1;
      x = 0;
      continue;
    }
    if (glyph.CanBreakBefore) last_break = i;
    x += glyph.Shape.Advance * font_size;
    // The first glyph of a line is accepted even if it is too wide; otherwise a narrow rectangle
    // would never get past it.
    if (x <= limit || glyph.IsBlank || i == first) continue;
    if (last_break <= first) {
      has_broken_word_ = true;
      last_break = i;
    }
    AddLine(first, last_break);
    first = last_break;
    x = 0;
    i = first - 1;
  }
  // Even an empty text gets a line, as does the end of a text after a newline, so the caret has a
  // place there.
  AddLine(first, glyphs_.size());
}

float TextLayout::GetWidth() const {
  float width = 0;
  for (const Line& line : lines_) width = std::max(width, line.Width);
  return width;
}

float TextLayout::GetHeight() const { return static_cast<float>(lines_.size()) * GetLineHeight(); }

bool TextLayout::Fits(Vector2 space) const {
  const auto is_within = [](float length, float room) { return length <= room * 1.0001F + 0.001F; };
  return !has_broken_word_ && is_within(GetWidth(), space.X) && is_within(GetHeight(), space.Y);
}

// Halves the range until one size is left. The middle is rounded up so that the range always
// shrinks: for 10 and 11 it tries 11. The lines stay as the last try left them, so `Arrange` must
// follow with the result.
int TextLayout::FindBestSize(int least, int largest, Vector2 space) {
  const auto fits = [&](int size) {
    Arrange(static_cast<float>(size), space.X);
    return Fits(space);
  };
  least = std::max(least, 1);
  while (least < largest) {
    const int middle = least + (largest - least + 1) / 2;
    if (fits(middle)) {
      least = middle;
    } else {
      largest = middle - 1;
    }
  }
  return least;
}

// Y points upwards, and the first baseline lies one ascent below the text's top. At an upper
// anchor, a rectangle 100 high from 0, a text 24 high and an ascent of 18 give 76 + 24 - 18 = 82.
void TextLayout::Place(const Rect& rect, TextAnchor anchor) {
  const Vector2 point = GetPointOf(anchor);
  // On an unscaled canvas, whole units keep the letters sharp.
  float y = std::round(rect.Y + (rect.Height - GetHeight()) * point.Y + GetHeight() -
                       ascent_ * font_size_);
  for (Line& line : lines_) {
    line.Start = {std::round(rect.X + (rect.Width - line.Width) * point.X), y};
    float x = line.Start.X;
    for (size_t i = line.First; i < line.End; i++) {
      glyphs_[i].Position = {x, y};
      x += glyphs_[i].Shape.Advance * font_size_;
    }
    y -= GetLineHeight();
  }
}

Vector2 TextLayout::GetCaret(size_t character) const {
  const auto begins_by = [&](const Line& line) {
    return line.First == 0 || GetFirstCharacter(line.First) <= character;
  };
  // Searched from the last line, so at a line break the caret goes to the start of the later line.
  const auto line = std::find_if(lines_.rbegin(), lines_.rend(), begins_by);
  if (line == lines_.rend()) return {};
  Vector2 caret = line->Start;
  for (size_t i = line->First; i < line->End && GetFirstCharacter(i) < character; i++) {
    caret.X = glyphs_[i].Position.X + glyphs_[i].Shape.Advance * font_size_;
  }
  return caret;
}

size_t TextLayout::FindCharacter(Vector2 point) const {
  const Line* nearest = nullptr;
  for (const Line& line : lines_) {
    if (!nearest || point.Y < line.Start.Y + GetLineHeight() * 0.8F) nearest = &line;
  }
  if (!nearest) return 0;
  for (size_t i = nearest->First; i < nearest->End; i++) {
    const float middle = glyphs_[i].Position.X + glyphs_[i].Shape.Advance * font_size_ / 2;
    if (point.X < middle) return GetFirstCharacter(i);
  }
  // Right of the whole line: if a newline ends it, its index puts the caret in front of it.
  return GetFirstCharacter(nearest->End);
}

}  // namespace Pellix::inline Platform
