#pragma once

#include <cstdint>
#include <limits>

#include "core/vantor.h"
#include "platform/scenes/scene_object.h"

namespace Vantor {

/// Strips art of what this device is not to draw: a part that is named or tagged "LOD200" shows
/// only from the level 200 on.
class VFXQualityManager {
 public:
  void ApplyQualitySettings(const Ref<SceneObject>& root) const;
  /// The least level at which the object shows.
  static int32_t GetAssetMaxLOD(const SceneObject& object);

  int32_t QualityLevel = std::numeric_limits<int32_t>::max();
  /// Whether parts are destroyed, or only switched off.
  bool AreChangesPermanent = true;
};

}  // namespace Vantor
