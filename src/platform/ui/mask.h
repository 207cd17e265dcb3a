#pragma once

#include "platform/ui/canvas_part.h"

namespace Pellix::inline Platform {

/// Clips the descendants of its object to the object's rectangle.
class Mask final : public CopyableComponent<Mask, CanvasPart> {
 public:
  /// Extends the visible rectangle on each side, for rims and badges.
  void SetOutset(float units);
  void Shape(const Canvas& canvas, CanvasState& state) override;

 private:
  bool ShapesOtherCanvases() const override { return true; }

  float outset_ = 0;
};

}  // namespace Pellix::inline Platform
