#pragma once

#include "camera_input/iui_camera.h"
#include "core/vantor.h"

namespace Vantor {

/// The canvas for UI elements in the battle's world.
class WorldSpaceUIManager {
 public:
  WorldSpaceUIManager();
  WorldSpaceUIManager(const WorldSpaceUIManager&) = delete;
  WorldSpaceUIManager& operator=(const WorldSpaceUIManager&) = delete;
  ~WorldSpaceUIManager() { Destroy(canvas_); }

  /// Adds the element, scaled so that 100 of its units are one unit of the world.
  void AddChild(const Ref<SceneObject>& element);

 private:
  Ref<SceneObject> canvas_;
};

/// The canvas drawn over the pictures of all cameras. Its elements work even while the input is
/// disabled.
class OverlayUIManager final : public IUICamera {
 public:
  OverlayUIManager();
  OverlayUIManager(const OverlayUIManager&) = delete;
  OverlayUIManager& operator=(const OverlayUIManager&) = delete;
  ~OverlayUIManager() { Destroy(canvas_); }

  Ref<SceneObject> GetCanvasTransform() const override { return canvas_; }
  void AlignChild(const Ref<SceneObject>& element) override;

 private:
  Ref<SceneObject> canvas_;
};

}  // namespace Vantor
