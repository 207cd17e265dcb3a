#pragma once

#include "platform/rendering/texture.h"

namespace Pellix::inline Platform {

/// A texture that cameras draw into. What it shows stays until it is drawn over, also when the
/// camera is gone.
class RenderTexture final : public Texture {
 public:
  /// A size of 0 or less counts as 1. `depth_bits`: 0 for none, 16 or 24.
  RenderTexture(int width, int height, int depth_bits);

  int GetDepthBits() const { return depth_bits_; }
  /// Gives up what it shows.
  void Discard() { MarkChanged(); }

  /// For work within a few frames. Comes with any contents; give it back soon.
  static Ref<RenderTexture> GetTemporary(int width, int height, int depth_bits);
  /// From here on the texture may be somebody else's. Null or a destroyed one: nothing.
  static void ReleaseTemporary(const Ref<RenderTexture>& texture);

 private:
  friend class Drawing;
  /// Destroys the temporary textures that nobody has asked for in a while.
  static void FinishFrame();

  int depth_bits_;
};

}  // namespace Pellix::inline Platform
