/*
 * Stores the pixels of flat, volume and cube textures in one block of bytes, layer after layer,
 * and converts between them and colours. Pictures enter through `FromPicture`, which checks the
 * proportions for the shape, and then through `SetLayer`; `GetPixel` reads them back, also for the
 * average of a cubemap's side. Both use the same order of layers, rows and columns, so a change to
 * it must be made in each, and in `SetOpacities`.
 */
#include "platform/rendering/texture.h"

#include <algorithm>
#include <cstring>

#include "platform/system/console.h"

namespace Pellix::inline Platform {

Texture::Texture(std::string_view name, int width, int height)
    : GraphicsAsset(name), width_(std::max(width, 1)), height_(std::max(height, 1)) {}

static size_t GetPixelSize(TextureFormat format) { return format == TextureFormat::Rgba32 ? 4 : 1; }

// `bytes_` must be declared last, as its size uses the corrected `layer_count_`. The leading
// `size_t{1}` makes the whole product `size_t`: 32768 × 32768 × 4 would overflow an `int`. Filling
// with 255 gives opaque white in both formats.
PixelTexture::PixelTexture(std::string_view name, int width, int height, int layer_count,
                           TextureFormat format, bool has_mipmaps)
    : Texture(name, width, height),
      layer_count_(std::max(layer_count, 1)),
      format_(format),
      has_mipmaps_(has_mipmaps),
      bytes_(size_t{1} * GetWidth() * GetHeight() * layer_count_ * GetPixelSize(format), 255) {}

void PixelTexture::SetLayer(int layer, std::span<const Color32> pixels) {
  const size_t size = GetPixelSize(format_);
  const size_t start = size_t{1} * layer * GetWidth() * GetHeight();
  // Counts pixels, not bytes. For a 2 × 2 texture with one layer, three pixels end at 3 and leave
  // the fourth alone, while six are cut off at 4.
  const size_t end = std::min(bytes_.size() / size, start + pixels.size());
  for (size_t i = start; i < end; i++) {
    const Color32& pixel = pixels[i - start];
    if (format_ == TextureFormat::Alpha8) {
      bytes_[i] = pixel.A;
    } else {
      // Relies on `Color32` having the four bytes of `Rgba32` in the same order.
      std::memcpy(&bytes_[i * size], &pixel, size);
    }
  }
}

void PixelTexture::SetOpacities(int x, int y, int width, int height, ByteView opacities) {
  const bool fits = format_ == TextureFormat::Alpha8 && x >= 0 && y >= 0 && width > 0 &&
                    height > 0 && x + width <= GetWidth() && y + height <= GetHeight() &&
                    opacities.size() >= size_t{1} * width * height;
  if (!fits) return;
  // Rows follow each other directly in `opacities`, but are a full texture width apart in
  // `bytes_`. With a texture 8 wide and a part at x 2, y 1, they go to bytes 10, 18 and so on.
  for (int row = 0; row < height; row++) {
    std::memcpy(&bytes_[size_t{1} * (y + row) * GetWidth() + x],
                &opacities[size_t{1} * row * width], static_cast<size_t>(width));
  }
}

Color32 PixelTexture::GetPixel(int x, int y, int layer) const {
  // In a 4 × 4 texture, x 2 and y 3 of layer 1 give (1 × 4 + 3) × 4 + 2 = 30.
  const size_t i = (size_t{1} * layer * GetHeight() + y) * GetWidth() + x;
  if (format_ == TextureFormat::Alpha8) return {255, 255, 255, bytes_.at(i)};
  Color32 pixel;
  std::memcpy(&pixel, &bytes_.at(i * 4), sizeof pixel);
  return pixel;
}

/// Null if the size doesn't fit the shape.
static std::unique_ptr<PixelTexture> CreateFor(std::string_view name, TextureShape shape, int width,
                                               int height) {
  // An empty picture must be refused here, since 0 = 0 × 0 and 0 = 0 × 6 would pass the tests
  // below.
  if (width <= 0) return nullptr;
  switch (shape) {
    case TextureShape::Flat:
      return std::make_unique<Texture2D>(name, width, height);
    case TextureShape::Volume:
      // As many slices as the picture is wide: 16 wide needs 256 high.
      return height == width * width ? std::make_unique<Texture3D>(name, width) : nullptr;
    case TextureShape::Cube:
      return height == width * 6 ? std::make_unique<Cubemap>(name, width) : nullptr;
  }
  return nullptr;
}

std::unique_ptr<PixelTexture> PixelTexture::FromPicture(std::string_view name, TextureShape shape,
                                                        const Picture& picture) {
  if (auto texture = CreateFor(name, shape, picture.Width, picture.Height)) {
    texture->SetPixels(picture.Pixels);
    return texture;
  }
  Console::Write(ConsoleType::Warning, "Not a sound picture: " + std::string(name));
  // The sizes are chosen to pass `CreateFor`: a volume gets 2 × 4 pixels, a cube 2 × 12, a flat
  // texture 2 × 2. So the call at the end succeeds and does not recurse again.
  const int layers = shape == TextureShape::Cube ? 6 : shape == TextureShape::Volume ? 2 : 1;
  const Color32 pink = {255, 0, 255};
  Picture squares = {2, 2 * layers, {}};
  for (int i = 0; i < layers; i++) {
    squares.Pixels.insert(squares.Pixels.end(), {pink, {}, {}, pink});
  }
  return FromPicture(name, shape, squares);
}

Color Cubemap::GetAverage(int side) const {
  // A sparse grid of pixels is accurate enough.
  const int step = std::max(GetWidth() / 32, 1);
  Vector3 sum;
  float count = 0;
  for (int y = 0; y < GetHeight(); y += step) {
    for (int x = 0; x < GetWidth(); x += step) {
      const Color32 pixel = GetPixel(x, y, side);
      sum += Vector3{static_cast<float>(pixel.R), static_cast<float>(pixel.G),
                     static_cast<float>(pixel.B)};
      count++;
    }
  }
  // Brings the channels from 0 to 255 into 0 to 1. `count` is at least 1, because a texture has at
  // least one pixel and both loops start at 0.
  const Vector3 mean = sum / (count * 255);
  return {mean.X, mean.Y, mean.Z, 1};
}

}  // namespace Pellix::inline Platform
