#pragma once

#include "platform/scenes/scene_object.h"

namespace Pellix {

/// Somewhere that screens can be shown.
class IUICamera {
 public:
  /// The object below which they belong.
  virtual Ref<SceneObject> GetCanvasTransform() const = 0;
  /// Fits in what has just been put there.
  virtual void AlignChild(const Ref<SceneObject>& child) = 0;

 protected:
  ~IUICamera() = default;
};

}  // namespace Pellix
