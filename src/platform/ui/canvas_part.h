#pragma once

#include "platform/math/rect.h"
#include "platform/scenes/component.h"

namespace Pellix::inline Platform {

class Canvas;
class Graphic;

/// How an object's graphic is shown, given the canvas parts on the object and above it.
struct CanvasState {
  float Alpha = 1;
  bool HasRaycaster = false;
  bool BlocksRaycasts = true;
  /// The rectangle, in the canvas's space, in which the object is visible.
  Rect Clip = {-1e9F, -1e9F, 2e9F, 2e9F};
  Rect ClipBelow = Clip;  // For the objects below.
  /// The object's graphic, if it has one.
  Graphic* Shown = nullptr;
  /// The object and all objects below it belong to another canvas.
  bool IsElsewhere = false;
};

/// A component that affects what its canvas shows.
class CanvasPart : public Component {
 public:
  /// Adds this part's effect to `state`, as the canvas traverses its tree from the top down.
  virtual void Shape(const Canvas& canvas, CanvasState& state) = 0;

 protected:
  CanvasPart() = default;
  CanvasPart(const CanvasPart& other) : Component(other) {}

  /// The canvas updates this part before it next draws or handles touches.
  void MarkChanged() noexcept;

  void OnEnable() override;
  void OnDisable() override { MarkChanged(); }
  void OnObjectChanged() noexcept override { MarkChanged(); }

 private:
  friend class Canvases;
  friend class CanvasContent;

  /// Whether a change of this part also affects nested canvases.
  virtual bool ShapesOtherCanvases() const { return false; }

  Ref<Canvas> canvas_;  // The canvas that last traversed this part.
  size_t entry_ = 0;    // A graphic's index on `canvas_`.
  bool is_noted_ = false;
};

}  // namespace Pellix::inline Platform
