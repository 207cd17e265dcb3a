#pragma once

#include <string>

#include "platform/rendering/gl/gl_context.h"

struct SDL_Window;

namespace Pellix::inline Platform {

/// The game's window on the desktop. The player gives it any size, and F11 fills the screen with
/// it. While there is none, the static functions do nothing.
class Window final : public GlContext {
 public:
  /// It begins no larger than the display has room for. Throws `DisplayError`.
  Window(const std::string& title, int width, int height);
  ~Window() override;

  int GetWindowWidth() const override;
  int GetWindowHeight() const override;
  void SwapBuffers() override;

  static bool IsOpen();
  /// Hides the window early in the shutdown.
  static void Hide();
  /// Passes on what has happened since the last call: input, pause, focus and the wish to quit.
  static void ReadEvents();
  /// Of the display, in Hz.
  static int GetRefreshRate();
  /// Of the display; 0 if it does not tell.
  static float GetDpi();

  // The desktop's clipboard.
  static std::string GetClipboardText();
  static void SetClipboardText(const std::string& text);
  /// Returns at once; false if nothing could be started.
  static bool OpenInBrowser(const std::string& address);

 private:
  SDL_Window* window_ = nullptr;
  void* context_ = nullptr;
};

}  // namespace Pellix::inline Platform
