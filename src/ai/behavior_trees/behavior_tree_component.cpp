#include "ai/behavior_trees/behavior_tree_component.h"

#include <utility>

#include "ai/behavior_trees/behavior_tree.h"
#include "ai/behavior_trees/behavior_tree_loader.h"
#include "core/logging/debug.h"
#include "entities/state_hash.h"
#include "game/game_service.h"

namespace Vantor {

void BehaviorTreeComponent::Unload() {
  Load(main_, "");
  Load(override_, "");
}

void BehaviorTreeComponent::Load(Behavior& behavior, std::string_view name) {
  const int request = ++behavior.Request;
  behavior.Name = name;
  if (const auto old = std::exchange(behavior.Tree, nullptr)) old->Cancel();
  // Cancelling may send events, whose observers may have requested yet another tree.
  if (behavior.Request != request || behavior.Name.empty()) return;

  // `behavior` stays valid: components never move, and outlive every loader.
  GameService::GetSim().BehaviorLoader->LoadBehavior(
      behavior.Name, [&behavior, request](std::shared_ptr<BehaviorTree> tree) {
        if (behavior.Request == request) behavior.Tree = std::move(tree);
      });
}

void BehaviorTreeComponent::Update(uint32_t dt) {
  // This pointer keeps the tree out of its pool until the tick is over.
  const std::shared_ptr<BehaviorTree> tree = GetActiveBehavior();
  if (!tree) return;
  try {
    tree->ProcessTree(dt, *GetAttachedEntity());
  } catch (const Exception& problem) {
    Debug::LogErrorFormat("Behavior {0} is dropped: {1}", tree->GetUid(), problem.what());
    for (Behavior* behavior : {&main_, &override_}) {
      if (behavior->Tree == tree) Load(*behavior, "");
    }
  }
}

void BehaviorTreeComponent::AddState(StateHash& hash) const {
  for (const Behavior* behavior : {&main_, &override_}) {
    hash.Add(behavior->Name, static_cast<const BehaviorTree*>(behavior->Tree.get()));
  }
}

}  // namespace Vantor
