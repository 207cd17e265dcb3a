#pragma once

#include "platform/ui/canvas_content.h"
#include "platform/ui/canvas_part.h"

namespace Pellix::inline Platform {

class Camera;

/// `ScreenOverlay`: over everything that cameras draw; one world unit is a pixel. `ScreenCamera`:
/// fills its camera's view, and only that camera draws it. `World`: an object in the world.
PELLIX_ENUM(RenderMode, ScreenOverlay, ScreenCamera, World);

/// Shows the graphics on its object and on the objects below, except for those of inner canvases
/// that override the sorting. A canvas that fills the screen sets its own size, position and scale.
class Canvas final : public CopyableComponent<Canvas, CanvasPart> {
 public:
  RenderMode GetRenderMode() const { return mode_; }
  void SetRenderMode(RenderMode mode);
  /// The camera that draws a `ScreenCamera` canvas, which is an overlay if none is set. For a
  /// `World` canvas, the camera through which touches are projected.
  const Ref<Camera>& GetCamera() const { return camera_; }
  void SetCamera(const Ref<Camera>& camera);

  // Higher values are in front. A canvas inside another one only uses its own values if it
  // overrides the sorting; otherwise the outer canvas draws its graphics.
  int GetSortingOrder() const { return sorting_order_; }
  void SetSortingOrder(int order) { sorting_order_ = order; }
  int GetSortingLayerId() const { return sorting_layer_; }
  void SetSortingLayerId(int id) { sorting_layer_ = id; }
  // Whether a canvas inside another one is sorted separately. If so, it never fills the screen.
  bool GetOverridesSorting() const { return overrides_sorting_; }
  void SetOverridesSorting(bool overrides);

  /// Pixels of the screen for each unit; 1 for a `World` canvas.
  float GetPixelsPerUnit() const;
  /// The outermost enabled canvas around this one, or itself.
  const Canvas& GetRoot() const;
  /// For an outermost canvas: whether it is drawn after all cameras.
  bool IsOverlay() const {
    return mode_ == RenderMode::ScreenOverlay ||
           (mode_ == RenderMode::ScreenCamera && !camera_.IsSet());
  }
  /// For an outermost canvas: the camera that draws it or, if it is a `World` canvas, projects
  /// touches; may be null.
  const Camera* GetShownBy() const;
  void Shape(const Canvas& canvas, CanvasState& state) override;

  CanvasContent& GetContent() { return content_; }
  /// Adapts the canvas to the screen's size, if its mode requires that.
  void Fit();

 private:
  void OnWake() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnCopied(const CopiedObjects& copies) override;
  bool ShapesOtherCanvases() const override { return true; }

  Vector2 GetScreenSize() const;

  RenderMode mode_ = RenderMode::ScreenOverlay;
  Ref<Camera> camera_;
  int sorting_order_ = 0;
  int sorting_layer_ = 0;
  bool overrides_sorting_ = false;
  CanvasContent content_;
};

/// Scales a canvas that fills the screen, so that its size in units stays close to its design.
class CanvasScaler final : public CopyableComponent<CanvasScaler> {
 public:
  /// The size in units for which the canvas is designed.
  Vector2 GetReferenceResolution() const { return resolution_; }
  void SetReferenceResolution(Vector2 resolution);
  /// 0 scales by the screen's width, 1 by its height, and values in between by a mean.
  float GetMatch() const { return match_; }
  void SetMatch(float match);
  /// Has no effect.
  float GetReferencePixelsPerUnit() const { return pixels_per_unit_; }
  void SetReferencePixelsPerUnit(float pixels) { pixels_per_unit_ = pixels; }

  /// Pixels for each unit of the canvas; always above 0.
  float GetScale(Vector2 screen) const;

 private:
  void OnEnable() override { FitCanvas(); }
  void OnDisable() override { FitCanvas(); }
  void FitCanvas();

  Vector2 resolution_ = {800, 600};
  float match_ = 0;
  float pixels_per_unit_ = 100;
};

/// Lets touches reach the graphics of the canvas on its object.
class GraphicRaycaster final : public CopyableComponent<GraphicRaycaster, CanvasPart> {
 public:
  void Shape(const Canvas&, CanvasState&) override {}
};

}  // namespace Pellix::inline Platform
