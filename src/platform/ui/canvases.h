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

  /// Those that show graphics themselves, as they come in the tree. All have heard of all changes.
  static const std::vector<Canvas*>& GetShowing();
  /// Shows the overlays; a unit is a pixel. There is none before the first call.
  static const Camera& GetOverlayCamera();

 private:
  friend class UserInterface;

  static void Sort();
  static void FitAll();
  static void Stop();
};

}  // namespace Pellix::inline Platform
