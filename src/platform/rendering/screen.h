#pragma once

#include <functional>

#include "platform/math/vector.h"
#include "platform/system/subscription.h"

namespace Pellix::inline Platform {

struct Resolution {
  int Width = 0;
  int Height = 0;
  int RefreshRate = 60;  // Hz.
};

/// The picture that the player sees; it always fills the window. Points on it are pixels from its
/// lower left corner.
class Screen {
 public:
  // Never 0.
  static int GetWidth();
  static int GetHeight();
  /// Dots per inch; 160 where the system gives none.
  static float GetDpi();
  /// The window's resolution, at most 4,096 pixels a side. Ignores `RequestResolution`.
  static Resolution GetCurrentResolution();
  /// Takes effect in the next frame. The window keeps its size and scales the picture.
  static void RequestResolution(int width, int height);
  /// Called when the window has a new size. The next frame has its full resolution, unless a
  /// subscriber requests another one.
  static void Resize(int width, int height);
  static Subscription SubscribeToResize(std::function<void()> on_resized);
  /// Clears at once. With `color`, `value` stays the background until a camera sets another.
  static void Clear(bool depth, bool color, const Color& value);

 private:
  friend class Application;
  friend class Drawing;

  static void Start(const Resolution& resolution, float dpi);
  static void BeginFrame();
  static const Color& GetClearColor();
  static void SetClearColor(const Color& color);
};

}  // namespace Pellix::inline Platform
