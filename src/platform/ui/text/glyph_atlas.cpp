/*
 * Packs the pictures of glyphs into one square texture and remembers where each lies. `Find` looks
 * a glyph up by face, index and size; on a miss it has the glyph drawn and copies it into the
 * current row. When no row is left, `Clear` empties the texture, doubles it if it can and raises
 * the generation, so whoever keeps texture coordinates must compare `GetGeneration` and look its
 * glyphs up again.
 */
#include "platform/ui/text/glyph_atlas.h"

#include <algorithm>
#include <functional>

#include "platform/ui/text/font_face.h"

namespace Pellix::inline Platform {

namespace {

constexpr int kFirstSide = 512;  // Pixels.
constexpr int kLargestSide = 4096;
constexpr int kOpaqueSide = 4;

// An opaque border one pixel wide around clear pixels: at size 12 the box is 6 wide and 8 high. At
// size 1, both divisions give 0 and are raised to 1.
GlyphPicture DrawBox(int pixel_size) {
  GlyphPicture box = {.Width = std::max(pixel_size / 2, 1),
                      .Height = std::max(pixel_size * 2 / 3, 1)};
  for (int y = 0; y < box.Height; y++) {
    for (int x = 0; x < box.Width; x++) {
      const bool is_edge = x == 0 || y == 0 || x == box.Width - 1 || y == box.Height - 1;
      box.Opacities.push_back(is_edge ? 255 : 0);
    }
  }
  return box;
}

GlyphAtlas atlas;

}  // namespace

GlyphAtlas& GlyphAtlas::Get() { return atlas; }

size_t GlyphAtlas::Hash::operator()(const Key& key) const {
  const size_t number = (size_t{key.Glyph} << 16) + static_cast<size_t>(key.PixelSize);
  return std::hash<const void*>()(key.Face) ^ (number * 0x9E37'79B9'7F4A'7C15);
}

void GlyphAtlas::Clear() {
  // The side goes 512, 1024, 2048, 4096; from then on the same texture is emptied and used again.
  const int side = texture_ ? std::min(texture_->GetWidth() * 2, kLargestSide) : kFirstSide;
  if (!texture_ || texture_->GetWidth() != side) {
    Destroy(texture_);
    texture_ = CreateAsset<Texture2D>("glyphs", side, side, TextureFormat::Alpha8,
                                      /*has_mipmaps=*/false);
    texture_->SetWrapMode(WrapMode::Clamp);
  }
  texture_->SetOpacities(0, 0, side, side, Bytes(size_t{1} * side * side));
  texture_->SetOpacities(0, 0, kOpaqueSide, kOpaqueSide, Bytes(kOpaqueSide * kOpaqueSide, 255));
  texture_->Apply();
  glyphs_.clear();
  generation_++;
  // The first row begins behind the opaque square and one clear pixel, at 5, and is at least 5
  // high, so that no glyph overwrites the square.
  x_ = kOpaqueSide + 1;
  y_ = 0;
  row_height_ = kOpaqueSide + 1;
}

Rect GlyphAtlas::GetOpaquePart() {
  if (!texture_) Clear();
  // The middle of the opaque square, so that no neighbour mixes in.
  const float middle = kOpaqueSide / 2.0F / static_cast<float>(texture_->GetWidth());
  return {middle, middle, 0, 0};
}

const AtlasGlyph& GlyphAtlas::Find(const FontFace* face, uint32_t glyph, int pixel_size) {
  const Key key = {face, glyph, pixel_size};
  if (const auto found = glyphs_.find(key); found != glyphs_.end()) return found->second;
  GlyphPicture box;
  if (!face) box = DrawBox(pixel_size);
  const GlyphPicture& picture = face ? face->Draw(glyph, pixel_size) : box;
  // A clear pixel between neighbours, which scaled text would otherwise blend.
  const int width = picture.Width + 1;
  const int height = picture.Height + 1;
  if (!texture_) Clear();
  for (;;) {
    if (x_ + width > texture_->GetWidth()) {
      x_ = 0;
      y_ += std::exchange(row_height_, 0);
    }
    if (y_ + height <= texture_->GetHeight()) break;
    Clear();
  }
  const auto side = static_cast<float>(texture_->GetWidth());
  // Must follow the loop, as `Clear` would remove the entry. Blanks get an empty entry too, so
  // they aren't drawn again.
  AtlasGlyph& added = glyphs_[key];
  if (picture.Width == 0) return added;
  texture_->SetOpacities(x_, y_, picture.Width, picture.Height, picture.Opacities);
  texture_->Apply();
  added.Place = {static_cast<float>(picture.Left), static_cast<float>(picture.Bottom),
                 static_cast<float>(picture.Width), static_cast<float>(picture.Height)};
  added.Part = {static_cast<float>(x_) / side, static_cast<float>(y_) / side,
                added.Place.Width / side, added.Place.Height / side};
  x_ += width;
  row_height_ = std::max(row_height_, height);
  return added;
}

void GlyphAtlas::Stop() {
  // Texts that outlive the application must not use the old places of their glyphs.
  const uint32_t generation = atlas.generation_ + 1;
  atlas = {};
  atlas.generation_ = generation;
}

}  // namespace Pellix::inline Platform
