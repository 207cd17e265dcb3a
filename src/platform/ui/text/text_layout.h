#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/math/rect.h"
#include "platform/text/enum_table.h"
#include "platform/ui/text/font_face.h"
#include "platform/ui/text/markup.h"

namespace Pellix::inline Platform {

class Font;

/// Where a text lies in its rectangle.
PELLIX_ENUM(TextAnchor, UpperLeft, UpperCenter, UpperRight, MiddleLeft, MiddleCenter, MiddleRight,
            LowerLeft, LowerCenter, LowerRight);

/// The anchor as a point of the rectangle, from (0, 0) to (1, 1).
Vector2 GetPointOf(TextAnchor anchor);

/// A text as glyphs in lines. It is shaped once; sizes and widths can be tried at little cost.
class TextLayout {
 public:
  struct Glyph {
    const FontFace* Face;  // Null where there is no font.
    ShapedGlyph Shape;
    bool CanBreakBefore;
    bool IsBlank;  // Nothing to be drawn.
    /// The pen's position, after `Place`.
    Vector2 Position;
  };

  /// `has_markup`: whether colour tags apply, see `ReadMarkup`.
  void SetText(std::string_view text, const Font& font, bool has_markup);

  /// Breaks the text into lines for this width, and words only if they are wider.
  void Arrange(float font_size, float width);
  /// The largest whole size from `least` to `largest` at which the text fits without broken words;
  /// `least` if none does.
  int FindBestSize(int least, int largest, Vector2 space);
  /// Whether the text fits into `space` without broken words. Call it after `Arrange`.
  bool Fits(Vector2 space) const;
  float GetWidth() const;
  float GetHeight() const;

  /// Call it after `Arrange`. Text that doesn't fit extends away from the anchor.
  void Place(const Rect& rect, TextAnchor anchor);
  const std::vector<Glyph>& GetGlyphs() const { return glyphs_; }
  const std::vector<TextTint>& GetTints() const { return tints_; }
  float GetFontSize() const { return font_size_; }
  /// The caret's position on the baseline, before `character` or at the end of the text.
  Vector2 GetCaret(size_t character) const;
  size_t GetCharacterCount() const { return characters_.size(); }
  /// The caret's place nearest to `point`, as an index from 0 to the text's length.
  size_t FindCharacter(Vector2 point) const;

 private:
  struct Line {
    size_t First;
    size_t End;
    float Width;  // Without the blanks at its end.
    Vector2 Start;
  };

  bool IsNewLine(const Glyph& glyph) const { return characters_[glyph.Shape.Character] == '\n'; }
  /// The first character of a glyph, or the text's length after the last glyph.
  size_t GetFirstCharacter(size_t glyph) const {
    return glyph < glyphs_.size() ? glyphs_[glyph].Shape.Character : characters_.size();
  }
  void AddLine(size_t first, size_t end);
  float GetLineHeight() const { return line_height_ * font_size_; }

  std::u32string characters_;
  std::vector<TextTint> tints_;
  std::vector<Glyph> glyphs_;
  std::vector<Line> lines_;
  float ascent_ = 1;
  float line_height_ = 1;
  float font_size_ = 0;
  bool has_broken_word_ = false;
};

}  // namespace Pellix::inline Platform
