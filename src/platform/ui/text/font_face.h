#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/system/bytes.h"

struct FT_FaceRec_;
struct hb_font_t;

namespace Pellix::inline Platform {

/// The pixels of a glyph, row by row from the lowest.
struct GlyphPicture {
  int Width = 0;
  int Height = 0;
  /// From the pen to the lower left corner, in pixels.
  int Left = 0;
  int Bottom = 0;
  Bytes Opacities = {};
};

/// A glyph, placed in a line. Lengths are in ems: multiples of the font size.
struct ShapedGlyph {
  uint32_t Glyph;
  /// The index of the first character that the glyph stands for.
  uint32_t Character;
  float Advance;
  float OffsetX;
  float OffsetY;
};

/// A font file, of which only the needed parts are read.
class FontFace {
 public:
  /// Null, with a line on the console, if the file is missing or isn't a scalable font.
  static std::unique_ptr<FontFace> Open(const std::string& path);
  FontFace(const FontFace&) = delete;
  FontFace& operator=(const FontFace&) = delete;
  ~FontFace();

  bool Has(char32_t character) const;
  /// Appends the glyphs of the characters from `first` up to, but without, `last`. `language`
  /// decides which form a shared Chinese, Japanese or Korean character has.
  void Shape(std::u32string_view text, size_t first, size_t last, const std::string& language,
             std::vector<ShapedGlyph>& glyphs) const;
  /// Valid until the next call for any face. Empty for blanks and glyphs that can't be drawn.
  const GlyphPicture& Draw(uint32_t glyph, int pixel_size) const;

  // In ems; the line height is above 0.
  float GetAscent() const { return ascent_; }
  float GetLineHeight() const { return line_height_; }

 private:
  FontFace(hb_font_t* shaper, FT_FaceRec_* drawer);

  hb_font_t* shaper_;
  FT_FaceRec_* drawer_;
  float ascent_;
  float line_height_;
};

}  // namespace Pellix::inline Platform
