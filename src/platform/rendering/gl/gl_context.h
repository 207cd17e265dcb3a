#pragma once

namespace Pellix::inline Platform {

/// Where OpenGL (3.3, or ES 3) works: made by a window, or without one. Current on the main thread
/// from its construction to its end.
class GlContext {
 public:
  virtual ~GlContext() = default;

  // Of the window in pixels; 0 without one.
  virtual int GetWindowWidth() const { return 0; }
  virtual int GetWindowHeight() const { return 0; }
  /// Shows what has been drawn into the window.
  virtual void SwapBuffers() {}
};

}  // namespace Pellix::inline Platform
