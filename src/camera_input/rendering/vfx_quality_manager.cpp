/*
 * Walks the tree below an object and removes each child, with all below it, whose marker asks for
 * more than `QualityLevel`; the root itself is not tested.
 */
#include "camera_input/rendering/vfx_quality_manager.h"

#include <string_view>
#include <utility>

namespace Vantor {

int32_t VFXQualityManager::GetAssetMaxLOD(const SceneObject& object) {
  constexpr std::pair<std::string_view, int32_t> kMarkers[] = {
      {"LOD100", 100}, {"LOD200", 200}, {"LOD300", 300}};
  for (const std::string* word : {&object.GetName(), &object.GetTag()}) {
    for (const auto& [marker, level] : kMarkers) {
      if (*word == marker) return level;
    }
  }
  // Unmarked objects stay at any level from 0 up.
  return 0;
}

void VFXQualityManager::ApplyQualitySettings(const Ref<SceneObject>& root) const {
  // Runs backwards, so that destroying a child cannot shift those still to be visited.
  for (int i = root->GetChildCount() - 1; i >= 0; i--) {
    const Ref<SceneObject> part = root->GetChild(i);
    if (GetAssetMaxLOD(*part) <= QualityLevel) {
      ApplyQualitySettings(part);
    } else if (AreChangesPermanent) {
      part->Destroy();
    } else {
      part->SetActive(false);
    }
  }
}

}  // namespace Vantor
