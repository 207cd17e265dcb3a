#pragma once

#include "camera_input/iui_camera.h"
#include "core/vantor.h"

namespace Vantor {

/// The canvas of what stands in the battle's world.
class WorldSpaceUIManager {
 public:
  WorldSpaceUIManager();
  WorldSpaceUIManager(const WorldSpaceUIManager&) = delete;
  WorldSpaceUIManager& operator=(const WorldSpaceUIManager&) = delete;
  ~WorldSpaceUIManager() { Destroy(canvas_); }

  /// A hundred of its units become one of the world.
  void AddChild(const Ref<SceneObject>& element);

 private:
  Ref<SceneObject> canvas_;
};

/// The canvas in front of all cameras, which answers even while the input is disabled.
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
