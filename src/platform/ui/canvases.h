#pragma once

#include <vector>

namespace Pellix::inline Platform {

class Camera;
class Canvas;
class CanvasPart;

/// The enabled canvases, and the changes that they have not applied yet.
class Canvases {
 public:
  static void Add(Canvas& canvas);
  static void Remove(Canvas& canvas);
  static void Note(CanvasPart& part);

  /// The canvases that draw graphics themselves, in tree order. Applies all changes first.
  static const std::vector<Canvas*>& GetShowing();
  /// The camera that draws all overlays; one unit is a pixel. Created by the first call.
  static const Camera& GetOverlayCamera();

 private:
  friend class UserInterface;

  static void Sort();
  static void FitAll();
  static void Stop();
};

}  // namespace Pellix::inline Platform
