/*
 * Copies a program's pixels into the graphics memory and binds textures for drawing. An upload
 * picks the pixel format, flips the sides of a cube, shrinks the layers if asked, and lets OpenGL
 * make the mipmaps. OpenGL stores the filter and wrap mode with the texture, so binding sends them
 * the first time and then only after a change. Uploads use unit 15, and both ways of binding leave
 * their own unit active.
 */
#include "platform/rendering/gl/gl_texture.h"

#include <algorithm>

namespace Pellix::inline Platform {

namespace {

GLenum GetTarget(const Texture& texture) {
  switch (texture.GetShape()) {
    case TextureShape::Flat:
      return GL_TEXTURE_2D;
    case TextureShape::Volume:
      return GL_TEXTURE_3D;
    case TextureShape::Cube:
      return GL_TEXTURE_CUBE_MAP;
  }
  return GL_TEXTURE_2D;
}

/// Half as wide and high; each pixel is the mean of those it replaces.
Bytes Halve(ByteView pixels, int width, int height, int channels) {
  const int half_width = std::max(width / 2, 1);
  const int half_height = std::max(height / 2, 1);
  Bytes halved;
  halved.reserve(size_t{1} * half_width * half_height * channels);
  // Clamping matters for a side of 1 pixel, where x + 1 or y + 1 would lie outside. If a longer
  // side is odd, its last column or row is left out: a width of 5 gives 2, read from columns 0 to
  // 3.
  const auto at = [&](int x, int y, int channel) {
    const int column = std::min(x, width - 1);
    const int row = std::min(y, height - 1);
    return pixels[(size_t{1} * row * width + column) * channels + channel];
  };
  for (int y = 0; y < half_height * 2; y += 2) {
    for (int x = 0; x < half_width * 2; x += 2) {
      for (int i = 0; i < channels; i++) {
        // Adding 2 rounds to the nearest value instead of down: 10, 11, 11 and 11 sum to 43, and
        // 45 / 4 gives 11.
        halved.push_back(static_cast<uint8_t>(
            (at(x, y, i) + at(x + 1, y, i) + at(x, y + 1, i) + at(x + 1, y + 1, i) + 2) / 4));
      }
    }
  }
  return halved;
}

/// OpenGL reads the sides of a cube from their upper row, unlike all other textures.
Bytes Flip(ByteView pixels, size_t row_size) {
  Bytes flipped;
  flipped.reserve(pixels.size());
  // Copies the rows from last to first. The size must be a multiple of `row_size`, else the
  // unsigned `row` would wrap around below 0.
  for (size_t row = pixels.size(); row > 0; row -= row_size) {
    const ByteView source = pixels.subspan(row - row_size, row_size);
    flipped.insert(flipped.end(), source.begin(), source.end());
  }
  return flipped;
}

}  // namespace

void GlTextureCopy::Bind(int unit, const Texture& texture) {
  glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(unit));
  glBindTexture(target_, name_);
  const bool is_same =
      has_modes_ && filter_ == texture.GetFilterMode() && wrap_ == texture.GetWrapMode();
  if (is_same) return;
  has_modes_ = true;
  filter_ = texture.GetFilterMode();
  wrap_ = texture.GetWrapMode();
  const auto* pixels = dynamic_cast<const PixelTexture*>(&texture);
  ApplyModes(filter_, wrap_, pixels && pixels->HasMipmaps());
}

void GlTextureCopy::BindForUpload() const {
  glActiveTexture(GL_TEXTURE15);
  glBindTexture(target_, name_);
}

void GlTextureCopy::ApplyModes(FilterMode filter, WrapMode wrap, bool has_mipmaps) {
  const bool is_smooth = filter != FilterMode::Point;
  // A filter that reads mipmaps makes a texture without them incomplete, so the choice must match
  // what was uploaded.
  GLint small = is_smooth ? GL_LINEAR : GL_NEAREST;
  if (has_mipmaps) {
    small = filter == FilterMode::Trilinear  ? GL_LINEAR_MIPMAP_LINEAR
            : filter == FilterMode::Bilinear ? GL_LINEAR_MIPMAP_NEAREST
                                             : GL_NEAREST_MIPMAP_NEAREST;
  }
  glTexParameteri(target_, GL_TEXTURE_MIN_FILTER, small);
  glTexParameteri(target_, GL_TEXTURE_MAG_FILTER, is_smooth ? GL_LINEAR : GL_NEAREST);
  // Each side of a cube ends at another side, so it can't repeat.
  const bool repeats = wrap == WrapMode::Repeat && target_ != GL_TEXTURE_CUBE_MAP;
  for (const GLenum axis : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T, GL_TEXTURE_WRAP_R}) {
    glTexParameteri(target_, axis, repeats ? GL_REPEAT : GL_CLAMP_TO_EDGE);
  }
}

GlPixelTexture::GlPixelTexture(const PixelTexture& texture) : GlTextureCopy(GetTarget(texture)) {}

void GlPixelTexture::Upload(const PixelTexture& texture, int halvings) {
  halvings_ = halvings;
  const bool is_alpha = texture.GetFormat() == TextureFormat::Alpha8;
  const int channels = is_alpha ? 1 : 4;
  const GLint inner = is_alpha ? GL_R8 : GL_RGBA8;
  const GLenum outer = is_alpha ? GL_RED : GL_RGBA;
  BindForUpload();
  // By default OpenGL expects rows to start at multiples of 4 bytes. Alpha rows are packed, so a
  // width of 5 would be misread.
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  if (target_ == GL_TEXTURE_3D) {
    glTexImage3D(target_, 0, inner, texture.GetWidth(), texture.GetHeight(),
                 texture.GetLayerCount(), 0, outer, GL_UNSIGNED_BYTE, texture.GetBytes().data());
  } else {
    const size_t layer_size = texture.GetBytes().size() / texture.GetLayerCount();
    for (int layer = 0; layer < texture.GetLayerCount(); layer++) {
      ByteView pixels = texture.GetBytes().subspan(layer * layer_size, layer_size);
      int width = texture.GetWidth();
      int height = texture.GetHeight();
      Bytes changed;
      if (target_ == GL_TEXTURE_CUBE_MAP) pixels = changed = Flip(pixels, size_t{4} * width);
      // `changed` owns the pixels that the view shows; each call reads the old buffer in full
      // before the assignment replaces it. The loop stops at one pixel: 8 x 2 becomes 4 x 1, 2 x
      // 1, then 1 x 1.
      for (int i = 0; i < halvings && texture.HasMipmaps() && width * height > 1; i++) {
        pixels = changed = Halve(pixels, width, height, channels);
        width = std::max(width / 2, 1);
        height = std::max(height / 2, 1);
      }
      const GLenum side = target_ == GL_TEXTURE_CUBE_MAP
                              ? GL_TEXTURE_CUBE_MAP_POSITIVE_X + static_cast<GLenum>(layer)
                              : target_;
      glTexImage2D(side, 0, inner, width, height, 0, outer, GL_UNSIGNED_BYTE, pixels.data());
    }
  }
  // The single channel is stored as red; shaders read it as alpha, with white as the colour.
  if (is_alpha) {
    constexpr GLint kWhite = GL_ONE;
    glTexParameteri(target_, GL_TEXTURE_SWIZZLE_R, kWhite);
    glTexParameteri(target_, GL_TEXTURE_SWIZZLE_G, kWhite);
    glTexParameteri(target_, GL_TEXTURE_SWIZZLE_B, kWhite);
    glTexParameteri(target_, GL_TEXTURE_SWIZZLE_A, GL_RED);
  }
  // Comes last, as the smaller levels are derived from level 0.
  if (texture.HasMipmaps()) glGenerateMipmap(target_);
}

}  // namespace Pellix::inline Platform
