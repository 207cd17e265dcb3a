#pragma once

#include "entities/component_base.h"

namespace Vantor {

/// What helps or hinders an entity for a while.
class BuffSimComponent final : public CustomComponent<BuffSimComponent> {
 public:
  /// Above 0 the entity is incapacitated, the higher the worse.
  int GetTopStatusEffect() const { return top_status_effect_; }
  void SetTopStatusEffect(int effect) { top_status_effect_ = effect; }

 private:
  void OnDetached(Entity&) override { top_status_effect_ = 0; }

  int top_status_effect_ = 0;
};

}  // namespace Vantor
