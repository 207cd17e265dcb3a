#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "platform/scenes/scene_object.h"

namespace Pellix::inline Utils {

/// Operations on whole trees of scene objects: an object before its children, children in order.
class EngineUtils {
 public:
  /// The first object of the tree with exactly this name, `root` included; null if there is none.
  static Ref<SceneObject> FindChildWithName(const Ref<SceneObject>& root, std::string_view name);
  /// Appends the objects of the tree whose names pass all three tests; empty texts always pass.
  static void GetAllChilds(const Ref<SceneObject>& root, std::string_view starts_with,
                           std::string_view contains, std::string_view ends_with,
                           std::vector<Ref<SceneObject>>& found);
  static void SetLayerRecursively(const Ref<SceneObject>& root, int layer);
  /// Changes only objects whose layer is in the whitelist.
  static void SetLayerRecursively(const Ref<SceneObject>& root, int layer,
                                  std::span<const int> whitelist);
  static void SetActiveRecursively(const Ref<SceneObject>& root, bool active);
  /// The product of the local scales up to the tree's root.
  static Vector3 CalculateAbsoluteScale(const Ref<SceneObject>& object);

  /// "4.77 Mb", "1.5 Kb" or "12 bytes".
  static std::string FormatBytes(int64_t bytes);
};

}  // namespace Pellix::inline Utils
