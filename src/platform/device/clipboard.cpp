/*
 * Chooses between the desktop's clipboard and `own_text` at each call, by whether a window is
 * open.
 */
#include "platform/device/clipboard.h"

#include "platform/window/window.h"

namespace Pellix::inline Platform {

// Isn't handed to the desktop when a window opens later.
static std::string own_text;

std::string Clipboard::GetText() {
  return Window::IsOpen() ? Window::GetClipboardText() : own_text;
}

void Clipboard::SetText(const std::string& text) {
  if (Window::IsOpen()) return Window::SetClipboardText(text);
  own_text = text;
}

}  // namespace Pellix::inline Platform
