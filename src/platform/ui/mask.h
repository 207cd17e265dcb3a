#pragma once

#include "platform/ui/canvas_part.h"

namespace Pellix::inline Platform {

/// Clips everything below its object to the object's rectangle.
class Mask final : public CopyableComponent<Mask, CanvasPart> {
 public:
  void Shape(const Canvas& canvas, CanvasState& state) override;

 private:
  bool ShapesOtherCanvases() const override { return true; }
};

}  // namespace Pellix::inline Platform
