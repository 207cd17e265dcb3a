#pragma once

#include <cstdint>
#include <limits>

#include "core/vantor.h"
#include "platform/scenes/scene_object.h"

namespace Vantor {

/// Removes parts of models and effects that are too expensive for this device: a part named or
/// tagged "LOD200" needs a `QualityLevel` of at least 200.
class VFXQualityManager {
 public:
  void ApplyQualitySettings(const Ref<SceneObject>& root) const;
  /// The lowest quality level at which the object is shown.
  static int32_t GetAssetMaxLOD(const SceneObject& object);

  int32_t QualityLevel = std::numeric_limits<int32_t>::max();
  /// Whether the removed parts are destroyed; otherwise they are only deactivated.
  bool AreChangesPermanent = true;
};

}  // namespace Vantor
