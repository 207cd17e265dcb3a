#pragma once

#include <memory>
#include <string>

#include "platform/system/exception.h"

namespace Pellix::inline Platform {

class GlContext;

/// Where the application draws its frames.
enum class Display {
  /// Nothing is drawn.
  None,
  Window,
  /// Everything is drawn, but off-screen, for tests and tools.
  Memory,
};

/// Thrown without a display, SDL 2, or the OpenGL version that the game needs.
class DisplayError : public Exception {
 public:
  using Exception::Exception;
};

/// Null for `Display::None`. Throws `DisplayError`.
std::unique_ptr<GlContext> OpenDisplay(Display display, const std::string& title, int width,
                                       int height);

}  // namespace Pellix::inline Platform
