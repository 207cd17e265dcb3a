#pragma once

#include "platform/rendering/gl/gl_texture.h"
#include "platform/rendering/render_texture.h"

namespace Pellix::inline Platform {

/// A render texture's pixels in the graphics memory, with their depths.
class GlRenderTexture final : public GlTextureCopy {
 public:
  explicit GlRenderTexture(const RenderTexture& texture);

  GLuint GetFramebuffer() const { return framebuffer_; }

 private:
  GlFramebuffer framebuffer_;
  GlRenderbuffer depth_;
};

/// A framebuffer that can have several samples for each pixel, such as the screen's.
class GlScreen {
 public:
  GlScreen(int width, int height, int samples, int depth_bits = 24);

  bool Fits(int width, int height, int samples, int depth_bits = 24) const {
    return width_ == width && height_ == height && samples_ == samples && depth_bits_ == depth_bits;
  }
  GLuint GetFramebuffer() const { return framebuffer_; }
  int GetWidth() const { return width_; }
  int GetHeight() const { return height_; }
  int GetSamples() const { return samples_; }
  /// Resolves the samples. Returns a framebuffer that can be read.
  GLuint Resolve() const;
  /// Resolves the samples and their depths into another framebuffer.
  void ResolveInto(GLuint framebuffer) const;

 private:
  int width_;
  int height_;
  int samples_;
  int depth_bits_;
  GlFramebuffer framebuffer_;
  GlRenderbuffer color_;
  GlRenderbuffer depth_;
  GlFramebuffer resolved_;
  GlRenderbuffer resolved_color_;
};

/// The depths that the sun sees: what lies behind them is in shadow.
class GlShadowMap {
 public:
  explicit GlShadowMap(int size);

  int GetSize() const { return size_; }
  GLuint GetFramebuffer() const { return framebuffer_; }
  void Bind(int unit) const;

 private:
  int size_;
  GlFramebuffer framebuffer_;
  GlTexture depth_;
};

}  // namespace Pellix::inline Platform
