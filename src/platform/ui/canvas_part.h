#pragma once

#include "platform/math/rect.h"
#include "platform/scenes/component.h"

namespace Pellix::inline Platform {

class Canvas;
class Graphic;

/// What the parts of an object, and of those above it, make of a picture on a canvas.
struct CanvasState {
  float Alpha = 1;
  bool HasRaycaster = false;
  bool BlocksRaycasts = true;
  /// In the canvas's space, for the object itself and for those below it.
  Rect Clip = {-1e9F, -1e9F, 2e9F, 2e9F};
  Rect ClipBelow = Clip;
  /// What the object shows, if anything.
  Graphic* Shown = nullptr;
  /// From here on another canvas shows the tree.
  bool IsElsewhere = false;
};

/// A component that has a say in what its canvas shows.
class CanvasPart : public Component {
 public:
  /// For the canvas that looks at its tree, from the top down.
  virtual void Shape(const Canvas& canvas, CanvasState& state) = 0;

 protected:
  CanvasPart() = default;
  CanvasPart(const CanvasPart& other) : Component(other) {}

  /// The canvas looks at this part anew before it next draws or is hit.
  void MarkChanged() noexcept;

  void OnEnable() override;
  void OnDisable() override { MarkChanged(); }
  void OnObjectChanged() noexcept override { MarkChanged(); }

 private:
  friend class Canvases;
  friend class CanvasContent;

  /// Whether canvases below it must look anew as well.
  virtual bool ShapesOtherCanvases() const { return false; }

  Ref<Canvas> canvas_;  // The one that saw it last.
  size_t entry_ = 0;    // Of a graphic, on that canvas.
  bool is_noted_ = false;
};

}  // namespace Pellix::inline Platform
