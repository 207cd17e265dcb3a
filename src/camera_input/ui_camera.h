#pragma once

#include <optional>
#include <vector>

#include "camera_input/engine_camera.h"
#include "camera_input/iui_camera.h"
#include "platform/ui/canvas.h"
#include "platform/ui/event_system.h"

namespace Pellix {

/// A camera with a canvas that fills the screen.
class UICamera final : public EngineCamera, public IUICamera {
 public:
  // Values of `scale_dimension`: which side of the canvas gets its reference length. The other side
  // follows the screen's shape.
  static constexpr float SCALE_DIMENSION_WIDTH = 0;
  static constexpr float SCALE_DIMENSION_HEIGHT = 1;
  static constexpr float UI_CANVAS_WIDTH = 1334;
  static constexpr float UI_CANVAS_HEIGHT = 750;

  /// Only one camera may have input: it passes the player's touches to all canvases.
  UICamera(const CameraSetup& setup, bool with_input, float scale_dimension);

  /// Makes the object a canvas that takes touches. Except in `RenderMode::World`, the canvas scales
  /// with the screen.
  static void SetupCanvas(const Ref<SceneObject>& object, RenderMode mode,
                          const Ref<Camera>& camera, float scale_dimension);
  static void AlignChildWithCanvas(const Ref<SceneObject>& child, int layer);

  Ref<SceneObject> GetCanvasTransform() const override { return canvas_; }
  void AlignChild(const Ref<SceneObject>& child) override;

  /// `size`: half the height that the camera shows; 0 for half the screen's height.
  void SetFixedOrthographicSize(float size);
  /// Whether the elements on this camera's canvas react to the player.
  void SetInteractable(bool interactable);
  /// Whether the screens now on this camera's canvas take touches. Ignores faded-out screens.
  void ToggleRaycaster(bool should_enable);

  /// Empty if no element of any canvas is at the pixel; otherwise the element's entity, which is
  /// usually null.
  std::optional<Entity*> Raycast(Vector2 pixel);

 private:
  void OnResolutionChanged();

  Ref<SceneObject> canvas_;
  Ref<EventSystem> event_system_;
  float fixed_orthographic_size_ = 0;
  std::vector<RaycastResult> raycast_results_;
};

}  // namespace Pellix
