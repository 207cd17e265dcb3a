#pragma once

#include <string_view>

#include "platform/math/rect.h"
#include "platform/rendering/texture.h"

namespace Pellix::inline Platform {

/// Widths of a sprite's edges that aren't stretched, in pixels of its texture.
struct SpriteBorder {
  float Left = 0, Bottom = 0, Right = 0, Top = 0;
};

/// A part of a texture, in pixels from its lower left corner. The border isn't stretched with the
/// sprite, so that corners stay round.
class Sprite final : public GraphicsAsset {
 public:
  Sprite(std::string_view name, const Ref<Texture>& texture, const Rect& part,
         const SpriteBorder& border = {}, float pixels_per_unit = 1)
      : GraphicsAsset(name),
        texture_(texture),
        part_(part),
        border_(border),
        pixels_per_unit_(pixels_per_unit) {}

  const Ref<Texture>& GetTexture() const { return texture_; }
  const Rect& GetPart() const { return part_; }
  const SpriteBorder& GetBorder() const { return border_; }
  /// How many pixels of the border are shown as one unit of the canvas; above 0.
  float GetPixelsPerUnit() const { return pixels_per_unit_; }
  bool HasBorder() const { return border_.Left + border_.Right + border_.Bottom + border_.Top > 0; }

 private:
  Ref<Texture> texture_;
  Rect part_;
  SpriteBorder border_;
  float pixels_per_unit_;
};

}  // namespace Pellix::inline Platform
