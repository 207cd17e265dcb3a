#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "entities/component_base.h"

namespace Pellix {
class BehaviorTree;
}

namespace Vantor {

/// The behaviour tree of an AI character, and an override that scripts can run instead for a while.
/// The main tree is then paused, and continues later.
class BehaviorTreeComponent final : public CustomComponent<BehaviorTreeComponent> {
 public:
  // These functions cancel the old tree and request a new one, which may arrive later. With an
  // empty name they only remove the old tree. A tree's own nodes may call them.

  void SetMainBehavior(std::string_view name) { Load(main_, name); }
  void SetOverrideBehavior(std::string_view name) { Load(override_, name); }
  void ClearOverrideBehavior() { Load(override_, ""); }
  /// Removes the main tree and the override.
  void Unload();

  const std::string& GetMainBehaviorName() const { return main_.Name; }
  const std::string& GetOverrideBehaviorName() const { return override_.Name; }
  /// The override, or else the main tree. Null while no tree is loaded.
  const std::shared_ptr<BehaviorTree>& GetActiveBehavior() const {
    return override_.Tree ? override_.Tree : main_.Tree;
  }

  /// Runs one tick of `dt` milliseconds. A tree that throws is removed, and its error logged.
  void Update(uint32_t dt);

 private:
  struct Behavior {
    std::string Name;
    std::shared_ptr<BehaviorTree> Tree;
    /// Incremented by each `Load`, so that a tree that arrives too late is recognised.
    int Request = 0;
  };

  void AddState(StateHash& hash) const override;
  void OnDetached(Entity&) override { Unload(); }
  static void Load(Behavior& behavior, std::string_view name);

  Behavior main_;
  Behavior override_;
};

}  // namespace Vantor
