#pragma once

#include <functional>
#include <string_view>

#include "platform/scenes/scene_object.h"

namespace Vantor {

/// A visual effect that the `VFXManager` has lent.
struct VFXObject {
  /// Inactive at first. Null once it was destroyed together with what it hung on.
  Pellix::Ref<Pellix::SceneObject> VfxSceneObject;
};

/// Lends visual effects, and keeps those that come back for the next.
class VFXManager {
 public:
  virtual ~VFXManager() = default;

  /// Calls back at once if the effect is loaded, otherwise when it is; never if that fails.
  virtual void GetVFX(std::string_view vfx_id, std::function<void(VFXObject&)> on_ready) = 0;
  /// Takes the effect back: at once, or switched off now and taken after `removal_time` seconds.
  /// Until then it can still be returned at once.
  virtual void ReturnVFX(VFXObject& vfx, float removal_time) = 0;
};

}  // namespace Vantor
