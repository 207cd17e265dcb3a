/*
 * Paints a line of text once, in the constructor, into a grid with one byte of coverage per pixel,
 * from which GetInk then answers. The shaped glyphs are walked twice: first to find the width of
 * the grid, then to add their opacities to it. Without a font face the grid stays empty, so GetInk
 * returns 0 everywhere and the checksum is 0.
 */
#include "art/lettering.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "platform/math/numbers.h"
#include "platform/system/crypto.h"
#include "platform/text/text.h"
#include "platform/ui/text/font.h"
#include "platform/ui/text/font_face.h"

namespace Vantor {

// Rounds halves up, also below zero: -2.5 becomes -2.
static int Round(float value) { return Pellix::Numbers::ToInt32(std::floor(value + 0.5F)); }

Lettering::Lettering(std::string_view text, std::string_view font, float font_size, float spacing) {
  const Pellix::FontFace* face =
      Pellix::Font::Find(font.empty() ? "Arial.ttf" : font)->GetMainFace();
  if (!face) return;
  std::u32string characters;
  while (!text.empty()) characters += Pellix::Text::TakeCharacter(text);
  std::vector<Pellix::ShapedGlyph> glyphs;
  face->Shape(characters, 0, characters.size(), "en-US", glyphs);

  const int size = std::clamp(Round(font_size), 1, 256);
  const auto get_advance = [&](const Pellix::ShapedGlyph& glyph) {
    return glyph.Advance * static_cast<float>(size) + std::clamp(spacing, 0.0F, 256.0F);
  };
  // Room for letters that reach beyond the line.
  const float margin = static_cast<float>(size);
  float pen = margin;
  for (const Pellix::ShapedGlyph& glyph : glyphs) pen += get_advance(glyph);
  // Even, so that ink pixels line up with the pixels of a sprite that has an even width.
  width_ = 2 * Round((pen - spacing + margin) / 2);
  height_ = 2 * size;
  ink_.resize(static_cast<size_t>(std::max(width_, 0)) * static_cast<size_t>(height_));

  constexpr float kCapitalHeight = 0.7F;
  // Puts the middle of the capitals at half the height of the grid. At size 20, the baseline is
  // row 13 and capitals are 14 pixels high, so their middle is at 20 of 40 rows, where GetInk has
  // its zero.
  const int baseline = Round(static_cast<float>(size) * (1 - kCapitalHeight / 2));
  pen = margin;
  for (const Pellix::ShapedGlyph& glyph : glyphs) {
    const Pellix::GlyphPicture& picture = face->Draw(glyph.Glyph, size);
    for (int i = 0; i < picture.Width * picture.Height; i++) {
      const int x = Round(pen) + picture.Left + i % picture.Width;
      const int y = baseline + picture.Bottom + i / picture.Width;
      if (x < 0 || x >= width_ || y < 0 || y >= height_) continue;
      uint8_t& ink = ink_[y * width_ + x];
      // Neighbouring glyphs can overlap, so their ink adds up but stops at full coverage: 200 and
      // 100 give 255, where a plain byte would wrap to 44.
      ink = static_cast<uint8_t>(std::min(ink + picture.Opacities[i], 255));
    }
    pen += get_advance(glyph);
  }
  checksum_ = Pellix::Crypto::Crc32(ink_);
}

float Lettering::GetInk(Pellix::Vector2 point) const {
  // Moves the origin from the middle to the corner of the grid: at a width of 40, -20 falls into
  // column 0 and 19.9 into column 39.
  const int x = Pellix::Numbers::ToInt32(std::floor(point.X + static_cast<float>(width_) / 2));
  const int y = Pellix::Numbers::ToInt32(std::floor(point.Y + static_cast<float>(height_) / 2));
  if (x < 0 || x >= width_ || y < 0 || y >= height_) return 0;
  return static_cast<float>(ink_[y * width_ + x]) / 255;
}

}  // namespace Vantor
