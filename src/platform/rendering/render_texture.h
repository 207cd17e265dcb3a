#pragma once

#include "platform/rendering/texture.h"

namespace Pellix::inline Platform {

/// A texture that cameras draw into. It keeps its picture when the camera is destroyed.
class RenderTexture final : public Texture {
 public:
  /// A size of 0 or less counts as 1. `depth_bits`: 0 for none, 16 or 24.
  RenderTexture(int width, int height, int depth_bits);

  int GetDepthBits() const { return depth_bits_; }
  /// Drops the picture: the texture is transparent until it is drawn into again.
  void Discard() { MarkChanged(); }

  /// A texture from a pool; return it by `ReleaseTemporary`. Its contents are undefined.
  static Ref<RenderTexture> GetTemporary(int width, int height, int depth_bits);
  /// Returns the texture to the pool, so don't use it any more. Ignores null and destroyed ones.
  static void ReleaseTemporary(const Ref<RenderTexture>& texture);

 private:
  friend class Drawing;
  /// Destroys temporary textures that have not been used for a while.
  static void FinishFrame();

  int depth_bits_;
};

}  // namespace Pellix::inline Platform
