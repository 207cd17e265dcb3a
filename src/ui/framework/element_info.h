#pragma once

#include <vector>

#include "platform/scenes/scene_object.h"

namespace Pellix::inline UI {

/// A component on a template's root that lists the objects of the template's elements.
class ElementInfo final : public CopyableComponent<ElementInfo> {
 public:
  /// Makes the component available to blueprints.
  static void Register();

  /// The elements' objects, in the order of the binding. Two elements may share an object.
  std::vector<Ref<SceneObject>> Objects;

 private:
  void OnCopied(const CopiedObjects& copies) override;
};

}  // namespace Pellix::inline UI
