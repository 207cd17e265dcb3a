#pragma once

#include "platform/rendering/gl/gl_object.h"
#include "platform/rendering/texture.h"

namespace Pellix::inline Platform {

/// A texture in the graphics memory.
class GlTextureCopy : public DeviceCopy {
 public:
  explicit GlTextureCopy(GLenum target) : target_(target) {}

  /// Binds this copy for shaders, with the filter and wrap mode of `texture`.
  void Bind(int unit, const Texture& texture);

 protected:
  /// Binds this copy for changes, at a unit that no shader reads.
  void BindForUpload() const;

  GLenum target_;
  GlTexture name_;

 private:
  void ApplyModes(FilterMode filter, WrapMode wrap, bool has_mipmaps);

  bool has_modes_ = false;
  FilterMode filter_ = {};
  WrapMode wrap_ = {};
};

/// A texture whose pixels come from the program, not from a camera.
class GlPixelTexture final : public GlTextureCopy {
 public:
  explicit GlPixelTexture(const PixelTexture& texture);

  /// Halves the picture `halvings` times before the upload, if it has mipmaps.
  void Upload(const PixelTexture& texture, int halvings);
  int GetHalvings() const { return halvings_; }

  /// Set once the texture was drawn without depth, as on a canvas. It then keeps its full size.
  bool IsFlat = false;

 private:
  int halvings_ = 0;
};

}  // namespace Pellix::inline Platform
