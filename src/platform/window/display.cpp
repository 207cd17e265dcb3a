#include "platform/window/display.h"

#include "platform/window/offscreen_context.h"
#include "platform/window/window.h"

namespace Pellix::inline Platform {

std::unique_ptr<GlContext> OpenDisplay(Display display, const std::string& title, int width,
                                       int height) {
  switch (display) {
    case Display::None:
      break;
    case Display::Window:
      return std::make_unique<Window>(title, width, height);
    case Display::Memory:
      return std::make_unique<OffscreenContext>();
  }
  return nullptr;
}

}  // namespace Pellix::inline Platform
