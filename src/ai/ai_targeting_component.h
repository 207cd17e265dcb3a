#pragma once

#include "entities/entity.h"

namespace Vantor {

/// Whom a character of the computer attends to.
class AITargetingComponent final : public CustomComponent<AITargetingComponent> {
 public:
  /// Null for nobody, and once the target is gone.
  Entity* GetFocusTarget() const { return focus_target_.Get(); }
  void SetFocusTarget(Entity* target) { focus_target_ = target; }

 private:
  void OnDetached(Entity&) override { focus_target_ = {}; }

  EntityHandle focus_target_;
};

}  // namespace Vantor
