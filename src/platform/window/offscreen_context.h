#pragma once

#include "platform/rendering/gl/gl_context.h"

namespace Pellix::inline Platform {

/// OpenGL without a window or a display, for pictures that only tests look at.
class OffscreenContext final : public GlContext {
 public:
  /// Throws `DisplayError` where the driver cannot do that.
  OffscreenContext();
  ~OffscreenContext() override;

 private:
  void* display_;
  void* context_ = nullptr;
};

}  // namespace Pellix::inline Platform
