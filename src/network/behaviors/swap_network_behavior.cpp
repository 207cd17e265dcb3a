#include "network/behaviors/swap_network_behavior.h"

#include <utility>

#include "combat/player_orders.h"
#include "teams/player_manager_component.h"
#include "teams/tag_team_swap_component.h"

namespace Vantor {

void SwapNetworkBehavior::FixedUpdate(float) {
  auto* swap = GetEntity().Get<TagTeamSwapComponent>();
  if (!swap) return;
  if (IsLocalPlayer()) {
    if (HasNewVersion(*swap)) {
      Call<&SwapNetworkBehavior::CmdSwap>(swap->GetDesiredCharacterIndex());
    }
  } else if (IsServer() && desired_index_ && PlayerOrders::HasBegun(GetEntity())) {
    const int index = *std::exchange(desired_index_, std::nullopt);
    const auto* player = PlayerManagerComponent::Of(&GetEntity());
    // The player has requested to replace this hero. The request is ignored if this hero is no
    // longer the active one.
    if (player && player->TagTeamInfo.GetActiveCharacter() == &GetEntity()) {
      swap->ProcessSwapRequest(index);
    }
  }
}

}  // namespace Vantor
