#include "ai/behavior_trees/behavior_system.h"

#include "ai/behavior_trees/behavior_tree_component.h"
#include "entities/state_hash.h"
#include "teams/character_utils.h"

namespace Vantor {

void BehaviorSystem::OnSystemRegistered() {
  events_.OnSim(EventId::MissionCompleted, [this] { is_paused_ = true; });
}

void BehaviorSystem::OnSystemSimTime(uint32_t dt, Entity& entity) {
  auto* behavior = entity.Get<BehaviorTreeComponent>();
  if (!is_paused_ && behavior && !CharacterUtils::IsCharacterDead(entity)) behavior->Update(dt);
}

void BehaviorSystem::AddState(StateHash& hash) const {
  SimSystem::AddState(hash);
  hash.Add(is_paused_);
}

}  // namespace Vantor
