#pragma once

#include <vector>

#include "platform/scenes/scene_object.h"

namespace Pellix::inline UI {

/// On the root of a template: where its elements are.
class ElementInfo final : public CopyableComponent<ElementInfo> {
 public:
  /// Lets blueprints have one.
  static void Register();

  /// In the order of its binding; two elements may share one.
  std::vector<Ref<SceneObject>> Objects;

 private:
  void OnCopied(const CopiedObjects& copies) override;
};

}  // namespace Pellix::inline UI
