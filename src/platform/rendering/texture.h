#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "platform/rendering/color32.h"
#include "platform/rendering/graphics_asset.h"
#include "platform/rendering/picture.h"
#include "platform/system/bytes.h"

namespace Pellix::inline Platform {

enum class TextureFormat {
  /// Red, green, blue and opacity, 8 bits each.
  Rgba32,
  /// White with an 8-bit opacity, as for glyphs.
  Alpha8,
};
enum class TextureShape { Flat, Volume, Cube };
enum class FilterMode { Point, Bilinear, Trilinear };
enum class WrapMode { Repeat, Clamp };

/// A picture that materials show. Width and height are at least 1.
class Texture : public GraphicsAsset {
 public:
  int GetWidth() const { return width_; }
  int GetHeight() const { return height_; }
  virtual TextureShape GetShape() const { return TextureShape::Flat; }

  FilterMode GetFilterMode() const { return filter_mode_; }
  void SetFilterMode(FilterMode mode) { filter_mode_ = mode; }
  WrapMode GetWrapMode() const { return wrap_mode_; }
  void SetWrapMode(WrapMode mode) { wrap_mode_ = mode; }

 protected:
  Texture(std::string_view name, int width, int height);

 private:
  int width_;
  int height_;
  FilterMode filter_mode_ = FilterMode::Bilinear;
  WrapMode wrap_mode_ = WrapMode::Repeat;
};

/// A texture whose pixels the program sets: row by row from the lowest, layer by layer. Initially
/// white.
class PixelTexture : public Texture {
 public:
  /// Layers stand one above the other in the picture, the first at the bottom. An empty picture, or
  /// one whose proportions don't fit the shape, gives a stand-in and a warning.
  static std::unique_ptr<PixelTexture> FromPicture(std::string_view name, TextureShape shape,
                                                   const Picture& picture);

  TextureFormat GetFormat() const { return format_; }
  /// Whether smaller versions are kept for what is far away.
  bool HasMipmaps() const { return has_mipmaps_; }
  /// Slices of a 3D texture, sides of a cubemap, or 1.
  int GetLayerCount() const { return layer_count_; }

  /// If `pixels` are too few, the rest stays as it is. Call `Apply` if the texture is in use.
  void SetPixels(std::span<const Color32> pixels) { SetLayer(0, pixels); }
  /// Like `SetPixels`, but begins at `layer`; surplus pixels go to the following layers.
  void SetLayer(int layer, std::span<const Color32> pixels);
  /// Replaces the opacities of a part of a flat `Alpha8` texture, row by row from the lowest. Does
  /// nothing if the part exceeds the texture or `opacities` are too few.
  void SetOpacities(int x, int y, int width, int height, ByteView opacities);
  Color32 GetPixel(int x, int y, int layer = 0) const;
  void Apply() { MarkChanged(); }

  /// The pixels in the layout of the format.
  ByteView GetBytes() const { return bytes_; }

 protected:
  PixelTexture(std::string_view name, int width, int height, int layer_count, TextureFormat format,
               bool has_mipmaps);

 private:
  int layer_count_;
  TextureFormat format_;
  bool has_mipmaps_;
  Bytes bytes_;
};

class Texture2D final : public PixelTexture {
 public:
  Texture2D(std::string_view name, int width, int height,
            TextureFormat format = TextureFormat::Rgba32, bool has_mipmaps = true)
      : PixelTexture(name, width, height, 1, format, has_mipmaps) {}
};

/// A 3D texture, such as a lookup table for colours.
class Texture3D final : public PixelTexture {
 public:
  Texture3D(std::string_view name, int size)
      : PixelTexture(name, size, size, size, TextureFormat::Rgba32, /*has_mipmaps=*/false) {}

  TextureShape GetShape() const override { return TextureShape::Volume; }
};

/// Six square pictures, seen from inside: right, left, up, down, forward, back.
class Cubemap final : public PixelTexture {
 public:
  Cubemap(std::string_view name, int size)
      : PixelTexture(name, size, size, 6, TextureFormat::Rgba32, /*has_mipmaps=*/true) {}

  TextureShape GetShape() const override { return TextureShape::Cube; }
  /// The mean colour of a side.
  Color GetAverage(int side) const;
};

}  // namespace Pellix::inline Platform
