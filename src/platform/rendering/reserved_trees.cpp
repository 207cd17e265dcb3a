/*
 * Finds which camera may draw an object by walking up from it to the nearest reserved root; roots
 * are compared by address and not kept alive, so release each one before it is destroyed.
 */
#include "platform/rendering/reserved_trees.h"

#include <algorithm>
#include <vector>

#include "platform/rendering/camera.h"
#include "platform/scenes/scene_object.h"

namespace Pellix::inline Platform {

namespace {

struct Tree {
  const SceneObject* Root;
  Ref<Camera> ShownBy;
};
std::vector<Tree> trees;  // So few that a search beats a map.

}  // namespace

void ReservedTrees::Reserve(const SceneObject& root, const Ref<Camera>& camera) {
  // Keeps a single entry for each root, so a new camera replaces the earlier one.
  Release(root);
  trees.push_back({&root, camera});
}

void ReservedTrees::Release(const SceneObject& root) {
  std::erase_if(trees, [&](const Tree& tree) { return tree.Root == &root; });
}

bool ReservedTrees::MayShow(const Camera& camera, const SceneObject& object) {
  if (trees.empty()) return true;
  for (const SceneObject* ancestor = &object; ancestor; ancestor = ancestor->GetParent().Get()) {
    const auto tree = std::ranges::find(trees, ancestor, &Tree::Root);
    if (tree != trees.end()) return tree->ShownBy.Get() == &camera;
  }
  return true;
}

}  // namespace Pellix::inline Platform
