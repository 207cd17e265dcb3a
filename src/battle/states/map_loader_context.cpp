/*
 * Keeps at most one prepared battle. A request waits in the timer first, and its state is stored
 * only when the delay has passed and the preload begins.
 */
#include "battle/states/map_loader_context.h"

#include "battle/states/battle_state.h"

namespace Vantor {

void MapLoaderContext::StartBattlePreparation(
    const std::function<std::shared_ptr<BattleState>()>& state_factory) {
  // Cancels a waiting request even if the new one turns out to be unusable. A state that is
  // already stored survives that.
  delay_.Stop();
  const std::shared_ptr<BattleState> state = state_factory();
  if (!state || state->GetMapCmsId().empty()) return;
  if (battle_state_ && battle_state_->GetMapCmsId() == state->GetMapCmsId() &&
      battle_state_->GetMissionUid() == state->GetMissionUid()) {
    return;
  }
  CleanupBattlePreparation();
  delay_.Start(DEFAULT_DELAY_SECS, [this, state] {
    battle_state_ = state;
    battle_state_->BeginPreload();
  });
}

void MapLoaderContext::CleanupBattlePreparation() {
  delay_.Stop();
  battle_state_.reset();
}

std::shared_ptr<BattleState> MapLoaderContext::TakeBattleState() {
  delay_.Stop();
  // Leaves null behind, so a later cleanup can't drop the state that was handed over.
  return std::exchange(battle_state_, nullptr);
}

}  // namespace Vantor
