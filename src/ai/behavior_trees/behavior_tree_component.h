#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "entities/component_base.h"

namespace Pellix {
class BehaviorTree;
}

namespace Vantor {

/// The behaviour tree of an AI character, and one that scripts can replace it with for a while. The
/// main one is then paused, and continues later.
class BehaviorTreeComponent final : public CustomComponent<BehaviorTreeComponent> {
 public:
  // The old tree is cancelled. The new one comes from the current simulation's loader, at once or
  // in some later frame; with an empty name there is none. A tree's own nodes may cause all this.

  void SetMainBehavior(std::string_view name) { Load(main_, name); }
  void SetOverrideBehavior(std::string_view name) { Load(override_, name); }
  void ClearOverrideBehavior() { Load(override_, ""); }
  /// Removes both trees.
  void Unload();

  const std::string& GetMainBehaviorName() const { return main_.Name; }
  const std::string& GetOverrideBehaviorName() const { return override_.Name; }
  /// Null while none is loaded.
  const std::shared_ptr<BehaviorTree>& GetActiveBehavior() const {
    return override_.Tree ? override_.Tree : main_.Tree;
  }

  /// One tick of the active tree, in milliseconds. A tree that throws is logged and removed.
  void Update(uint32_t dt);

 private:
  struct Behavior {
    std::string Name;
    std::shared_ptr<BehaviorTree> Tree;
    /// Grows with each change, so that a tree that arrives too late is recognised.
    int Request = 0;
  };

  void AddState(StateHash& hash) const override;
  void OnDetached(Entity&) override { Unload(); }
  static void Load(Behavior& behavior, std::string_view name);

  Behavior main_;
  Behavior override_;
};

}  // namespace Vantor
