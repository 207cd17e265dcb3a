#pragma once

#include "platform/scenes/scene_object.h"

namespace Pellix {

/// A canvas on which screens can be shown.
class IUICamera {
 public:
  /// The parent object of the screens.
  virtual Ref<SceneObject> GetCanvasTransform() const = 0;
  /// Sets the layer, position and scale of a child that was just added.
  virtual void AlignChild(const Ref<SceneObject>& child) = 0;

 protected:
  ~IUICamera() = default;
};

}  // namespace Pellix
