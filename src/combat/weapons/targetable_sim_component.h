#pragma once

#include "entities/component_base.h"
#include "entities/state_hash.h"

namespace Vantor {

/// Says whether others may aim at an entity. One without it can be aimed at.
class TargetableSimComponent final : public CustomComponent<TargetableSimComponent> {
 public:
  bool IsTargetable() const { return is_targetable_; }
  void SetTargetable(bool is_targetable) { is_targetable_ = is_targetable; }

 private:
  void AddState(StateHash& hash) const override { hash.Add(is_targetable_); }
  void OnDetached(Entity&) override { is_targetable_ = true; }

  bool is_targetable_ = true;
};

}  // namespace Vantor
