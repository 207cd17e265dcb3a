#pragma once

#include "core/time/time_observers.h"
#include "core/vantor.h"
#include "platform/scenes/scene_object.h"

namespace Vantor {

/// Shakes an object around its parent's position, ever more weakly, in view time. At the end, or
/// when this is destroyed, the object returns to that position.
class CameraShakeEffect final : private IViewFrameTimeObserver {
 public:
  /// `duration`: seconds. The offsets along x and y stay below three times `intensity`.
  CameraShakeEffect(const Ref<SceneObject>& shaken, float duration, float intensity);
  CameraShakeEffect(const CameraShakeEffect&) = delete;
  CameraShakeEffect& operator=(const CameraShakeEffect&) = delete;
  ~CameraShakeEffect() { End(); }

  bool IsRunning() const { return shaken_.IsSet(); }

 private:
  void OnViewFrameTime(float dt) override;
  void End();

  Ref<SceneObject> shaken_;
  float duration_;
  float intensity_;
  float time_ = 0;
};

}  // namespace Vantor
