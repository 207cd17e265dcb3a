/*
 * Makes the framebuffers that are drawn into: render textures, screens with optional
 * multisampling, and shadow maps with depth alone. The constructors bind theirs only for a while
 * and then restore the previous one. The resolving methods instead leave their framebuffers bound,
 * so a target must be selected again before drawing goes on.
 */
#include "platform/rendering/gl/gl_target.h"

#include <algorithm>

namespace Pellix::inline Platform {

namespace {

/// Binds a framebuffer temporarily, as targets may be created while another one is drawn.
class BoundForNow {
 public:
  explicit BoundForNow(GLuint framebuffer) {
    glGetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &previous_);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
  }
  BoundForNow(const BoundForNow&) = delete;
  BoundForNow& operator=(const BoundForNow&) = delete;
  // Sets the framebuffer for reading too, to the one that was bound for drawing.
  ~BoundForNow() { glBindFramebuffer(GL_FRAMEBUFFER, static_cast<GLuint>(previous_)); }

 private:
  GLint previous_ = 0;
};

void AttachStorage(GLenum place, GLuint renderbuffer, GLenum format, int width, int height,
                   int samples) {
  glBindRenderbuffer(GL_RENDERBUFFER, renderbuffer);
  // One sample counts as none, and 0 asks for plain storage.
  glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples > 1 ? samples : 0, format, width,
                                   height);
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, renderbuffer);
}

GLenum GetDepthFormat(int bits) { return bits > 16 ? GL_DEPTH_COMPONENT24 : GL_DEPTH_COMPONENT16; }

int GetPossibleSamples(int wanted) {
  GLint most = 0;
  glGetIntegerv(GL_MAX_SAMPLES, &most);
  // OpenGL refuses more samples than its limit: 8 wanted with a limit of 4 gives 4.
  return std::min(wanted, most);
}

}  // namespace

GlRenderTexture::GlRenderTexture(const RenderTexture& texture) : GlTextureCopy(GL_TEXTURE_2D) {
  const int width = texture.GetWidth();
  const int height = texture.GetHeight();
  BindForUpload();
  glTexImage2D(target_, 0, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
  const BoundForNow bound(framebuffer_);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, target_, name_, 0);
  // Without a depth attachment, the depth test lets everything pass.
  if (texture.GetDepthBits() > 0) {
    AttachStorage(GL_DEPTH_ATTACHMENT, depth_, GetDepthFormat(texture.GetDepthBits()), width,
                  height, 1);
  }
  // New video memory may still hold other pictures.
  glClearColor(0, 0, 0, 0);
  glClear(GL_COLOR_BUFFER_BIT);
}

GlScreen::GlScreen(int width, int height, int samples, int depth_bits)
    : width_(width), height_(height), samples_(samples), depth_bits_(depth_bits) {
  // Only the storage uses the limited number. `samples_` keeps the wanted one, which both this
  // constructor and `Resolve` test, so they agree on whether `resolved_` has storage.
  const int possible = GetPossibleSamples(samples);
  const BoundForNow bound(framebuffer_);
  AttachStorage(GL_COLOR_ATTACHMENT0, color_, GL_RGBA8, width, height, possible);
  AttachStorage(GL_DEPTH_ATTACHMENT, depth_, GetDepthFormat(depth_bits), width, height, possible);
  if (samples <= 1) return;
  // Destroyed before `bound`: this one restores `framebuffer_`, then the other what was bound at
  // first.
  const BoundForNow bound_too(resolved_);
  AttachStorage(GL_COLOR_ATTACHMENT0, resolved_color_, GL_RGBA8, width, height, 1);
}

GLuint GlScreen::Resolve() const {
  // Without multisampling, the framebuffer can be read as it is.
  if (samples_ <= 1) return framebuffer_;
  glBindFramebuffer(GL_READ_FRAMEBUFFER, framebuffer_);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, resolved_);
  glBlitFramebuffer(0, 0, width_, height_, 0, 0, width_, height_, GL_COLOR_BUFFER_BIT, GL_NEAREST);
  return resolved_;
}

void GlScreen::ResolveInto(GLuint framebuffer) const {
  glBindFramebuffer(GL_READ_FRAMEBUFFER, framebuffer_);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, framebuffer);
  // Depth can be copied only between equal formats, so `depth_bits` must lead to the same format
  // as the destination's. Resolving can't scale either, so the sizes must agree too.
  glBlitFramebuffer(0, 0, width_, height_, 0, 0, width_, height_,
                    GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT, GL_NEAREST);
}

GlShadowMap::GlShadowMap(int size) : size_(size) {
  glBindTexture(GL_TEXTURE_2D, depth_);
  glTexImage2D(GL_TEXTURE_2D, 0, GL_DEPTH_COMPONENT24, size, size, 0, GL_DEPTH_COMPONENT,
               GL_UNSIGNED_INT, nullptr);
  for (const GLenum axis : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) {
    glTexParameteri(GL_TEXTURE_2D, axis, GL_CLAMP_TO_EDGE);
  }
  // Shaders read whether a place is in shadow instead of its depth; the filter smooths the result.
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
  // Gives 1 where the compared depth is at most the stored one, thus lit: with 0.4 stored, 0.6
  // gives 0, in shadow.
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL);
  // The default filter expects mipmaps, and there is only level 0.
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
  const BoundForNow bound(framebuffer_);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, depth_, 0);
  constexpr GLenum kNoColor = GL_NONE;
  // There is no color attachment, so drawing and reading color are switched off; otherwise some
  // drivers call the framebuffer incomplete. The framebuffer stores this, so it must be bound
  // here.
  glDrawBuffers(1, &kNoColor);
  glReadBuffer(GL_NONE);
}

void GlShadowMap::Bind(int unit) const {
  glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(unit));
  glBindTexture(GL_TEXTURE_2D, depth_);
}

}  // namespace Pellix::inline Platform
