#pragma once

#include "platform/rendering/gl/gl_context.h"

namespace Pellix::inline Platform {

/// OpenGL without a window or a display, for the pictures of tests and tools.
class OffscreenContext final : public GlContext {
 public:
  /// Throws `DisplayError` if no driver can draw without a display.
  OffscreenContext();
  ~OffscreenContext() override;

 private:
  void* display_;
  void* context_ = nullptr;
};

}  // namespace Pellix::inline Platform
