#include "platform/rendering/screen.h"

#include <algorithm>

#include "platform/rendering/drawing.h"

namespace Pellix::inline Platform {

namespace {

/// What every device can draw in one picture.
constexpr int kLargestSide = 4096;

Resolution whole;
Resolution current;
Resolution requested;
float dots_per_inch = 160;
Color clear_color;

}  // namespace

int Screen::GetWidth() { return current.Width; }
int Screen::GetHeight() { return current.Height; }
float Screen::GetDpi() { return dots_per_inch; }
Resolution Screen::GetCurrentResolution() { return whole; }

void Screen::RequestResolution(int width, int height) {
  requested.Width = std::clamp(width, 1, kLargestSide);
  requested.Height = std::clamp(height, 1, kLargestSide);
}

void Screen::Clear(bool depth, bool color, const Color& value) {
  if (color) clear_color = value;
  Drawing::ClearScreen(depth, color, value);
}

void Screen::Start(const Resolution& resolution, float dpi) {
  dots_per_inch = dpi > 0 ? dpi : 160;
  clear_color = {};
  requested = resolution;
  RequestResolution(resolution.Width, resolution.Height);
  whole = current = requested;
}

void Screen::BeginFrame() { current = requested; }
const Color& Screen::GetClearColor() { return clear_color; }
void Screen::SetClearColor(const Color& color) { clear_color = color; }

}  // namespace Pellix::inline Platform
