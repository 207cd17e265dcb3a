#pragma once

#include <cstdint>
#include <unordered_map>

#include "platform/math/rect.h"
#include "platform/rendering/texture.h"

namespace Pellix::inline Platform {

class FontFace;

/// A glyph's part of the texture, in texture coordinates, and its rectangle relative to the pen, in
/// pixels. Both are empty for blanks.
struct AtlasGlyph {
  Rect Part;
  Rect Place;
};

/// One texture with all recently used glyphs. When it is full it is emptied, and enlarged if
/// possible.
class GlyphAtlas {
 public:
  static GlyphAtlas& Get();

  /// Null until a text first needs it.
  const Ref<Texture2D>& GetTexture() const { return texture_; }
  /// Increases when the texture is emptied, after which all glyphs get new places.
  uint32_t GetGeneration() const { return generation_; }
  /// A place where the texture is opaque, for plain areas such as the selection and the caret.
  Rect GetOpaquePart();
  /// If `face` is null, the outline of a box. `pixel_size` is at least 1.
  const AtlasGlyph& Find(const FontFace* face, uint32_t glyph, int pixel_size);

 private:
  friend class UserInterface;

  struct Key {
    const FontFace* Face;
    uint32_t Glyph;
    int PixelSize;
    bool operator==(const Key&) const = default;
  };
  struct Hash {
    size_t operator()(const Key& key) const;
  };

  void Clear();
  static void Stop();

  Ref<Texture2D> texture_;
  uint32_t generation_ = 1;
  std::unordered_map<Key, AtlasGlyph, Hash> glyphs_;
  // The next free place, in a row that is as high as its highest glyph.
  int x_ = 0;
  int y_ = 0;
  int row_height_ = 0;
};

}  // namespace Pellix::inline Platform
