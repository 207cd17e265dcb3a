/*
 * Tracks the resolutions of the window, of the current frame and of the next one.
 * `RequestResolution` changes only the last, and `BeginFrame` makes it current, so a request
 * doesn't change the size in the middle of a frame. `Resize` also updates the window's resolution
 * and tells the subscribers.
 */
#include "platform/rendering/screen.h"

#include <algorithm>
#include <utility>

#include "platform/rendering/drawing.h"
#include "platform/ui/callback_list.h"

namespace Pellix::inline Platform {

namespace {

/// In pixels; some devices can't draw larger pictures.
constexpr int kLargestSide = 4096;

Resolution whole;
Resolution current;
Resolution requested;
CallbackList<> resize_observers;
float dots_per_inch = 160;
Color clear_color;

}  // namespace

int Screen::GetWidth() { return current.Width; }
int Screen::GetHeight() { return current.Height; }
float Screen::GetDpi() { return dots_per_inch; }
Resolution Screen::GetCurrentResolution() { return whole; }

void Screen::RequestResolution(int width, int height) {
  // One factor for both sides keeps the shape: 8192 by 4608 gives 0.5, thus 4096 by 2304. The 1 in
  // the list prevents a division by zero.
  const double scale = std::min(1.0, 1.0 * kLargestSide / std::max({width, height, 1}));
  requested.Width = std::max(1, static_cast<int>(width * scale));
  requested.Height = std::max(1, static_cast<int>(height * scale));
}

void Screen::Resize(int width, int height) {
  if (width == whole.Width && height == whole.Height) return;
  RequestResolution(width, height);
  // Stored before the subscribers run, since they may request another resolution.
  whole = requested;
  resize_observers.Send();
}

Subscription Screen::SubscribeToResize(std::function<void()> on_resized) {
  return resize_observers.Subscribe(std::move(on_resized));
}

void Screen::Clear(bool depth, bool color, const Color& value) {
  if (color) clear_color = value;
  Drawing::ClearScreen(depth, color, value);
}

void Screen::Start(const Resolution& resolution, float dpi) {
  dots_per_inch = dpi > 0 ? dpi : 160;
  clear_color = {};
  // Also copies the refresh rate, which `RequestResolution` doesn't touch.
  requested = resolution;
  RequestResolution(resolution.Width, resolution.Height);
  whole = current = requested;
}

void Screen::BeginFrame() { current = requested; }
const Color& Screen::GetClearColor() { return clear_color; }
void Screen::SetClearColor(const Color& color) { clear_color = color; }

}  // namespace Pellix::inline Platform
