#pragma once

#include <string>

#include "platform/rendering/gl/gl_context.h"

struct SDL_Window;

namespace Pellix::inline Platform {

/// The game's window on the desktop. The player can resize it, and F11 toggles full screen. The
/// static functions may also be called while no window is open.
class Window final : public GlContext {
 public:
  /// Reduces the size if the display has no room for it. Throws `DisplayError`.
  Window(const std::string& title, int width, int height);
  ~Window() override;

  int GetWindowWidth() const override;
  int GetWindowHeight() const override;
  void SwapBuffers() override;

  static bool IsOpen();
  /// Hides the window early in the shutdown.
  static void Hide();
  /// Handles all events since the last call, such as input, a new size and requests to quit.
  static void ReadEvents();
  /// Of the display, in Hz; 60 if unknown.
  static int GetRefreshRate();
  /// Of the display; 0 if unknown.
  static float GetDpi();

  // The desktop's clipboard.
  static std::string GetClipboardText();
  static void SetClipboardText(const std::string& text);
  /// Doesn't wait for the browser, which may fail to start even if this returns true.
  static bool OpenInBrowser(const std::string& address);

 private:
  SDL_Window* window_ = nullptr;
  void* context_ = nullptr;
};

}  // namespace Pellix::inline Platform
