#pragma once

namespace Pellix::inline Platform {

/// An OpenGL context (3.3, or ES 3), with or without a window. It is current on the main thread as
/// long as it exists.
class GlContext {
 public:
  GlContext(const GlContext&) = delete;
  GlContext& operator=(const GlContext&) = delete;
  virtual ~GlContext() = default;

  // In pixels; 0 without a window.
  virtual int GetWindowWidth() const { return 0; }
  virtual int GetWindowHeight() const { return 0; }
  /// Shows what has been drawn into the window.
  virtual void SwapBuffers() {}

 protected:
  GlContext() = default;
};

}  // namespace Pellix::inline Platform
