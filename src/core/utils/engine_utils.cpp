#include "core/utils/engine_utils.h"

#include <algorithm>

#include "platform/text/format.h"

namespace Pellix::inline Utils {

/// Until `visit` returns true, which is then the result.
static bool VisitTree(const Ref<SceneObject>& root, auto&& visit) {
  if (visit(root)) return true;
  for (int i = 0; i < root->GetChildCount(); i++) {
    if (VisitTree(root->GetChild(i), visit)) return true;
  }
  return false;
}

Ref<SceneObject> EngineUtils::FindChildWithName(const Ref<SceneObject>& root,
                                                std::string_view name) {
  Ref<SceneObject> found;
  VisitTree(root, [&](const Ref<SceneObject>& object) {
    if (object->GetName() == name) found = object;
    return found != nullptr;
  });
  return found;
}

void EngineUtils::GetAllChilds(const Ref<SceneObject>& root, std::string_view starts_with,
                               std::string_view contains, std::string_view ends_with,
                               std::vector<Ref<SceneObject>>& found) {
  VisitTree(root, [&](const Ref<SceneObject>& object) {
    const std::string_view name = object->GetName();
    if (name.starts_with(starts_with) && name.find(contains) != std::string_view::npos &&
        name.ends_with(ends_with)) {
      found.push_back(object);
    }
    return false;
  });
}

void EngineUtils::SetLayerRecursively(const Ref<SceneObject>& root, int layer) {
  VisitTree(root, [&](const Ref<SceneObject>& object) {
    object->SetLayer(layer);
    return false;
  });
}

void EngineUtils::SetLayerRecursively(const Ref<SceneObject>& root, int layer,
                                      std::span<const int> whitelist) {
  VisitTree(root, [&](const Ref<SceneObject>& object) {
    if (std::ranges::find(whitelist, object->GetLayer()) != whitelist.end()) {
      object->SetLayer(layer);
    }
    return false;
  });
}

void EngineUtils::SetActiveRecursively(const Ref<SceneObject>& root, bool active) {
  VisitTree(root, [&](const Ref<SceneObject>& object) {
    object->SetActive(active);
    return false;
  });
}

Vector3 EngineUtils::CalculateAbsoluteScale(const Ref<SceneObject>& object) {
  Vector3 scale = Vector3::One();
  for (Ref<SceneObject> o = object; o; o = o->GetParent()) scale = Scale(scale, o->GetLocalScale());
  return scale;
}

std::string EngineUtils::FormatBytes(int64_t bytes) {
  if (bytes <= 1023) return Format("{0} bytes", bytes);
  const float kilobytes = static_cast<float>(bytes) / 1024;
  if (bytes <= 1048575) return Format("{0:#.#} Kb", kilobytes);
  return Format("{0:#.##} Mb", kilobytes / 1024);
}

}  // namespace Pellix::inline Utils
