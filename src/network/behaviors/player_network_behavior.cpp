/*
 * The server copies the player's identity and heroes into the synchronized fields at the start,
 * then compares the index of the active hero in each fixed update. A client builds its team in its
 * first fixed update, before it looks at swaps, and keeps a received swap due until the player
 * component accepts it. The index, the death flag and the target location share one dirty bit, so
 * that a swap arrives with its details.
 */
#include "network/behaviors/player_network_behavior.h"

#include "core/logging/debug.h"
#include "loaders/mission_loader.h"
#include "teams/player_manager_component.h"

namespace Vantor {

void PlayerNetworkBehavior::OnStartServer() {
  const auto* player = GetEntity().Get<PlayerManagerComponent>();
  if (!player) return;
  // `InitializeTagTeamEntities` turns this placeholder back into an empty id.
  player_id_ = player->PlayerId.empty() ? EMPTY_PLAYER_ID : player->PlayerId;
  player_number_ = player->PlayerNumber;
  player_team_ = player->PlayerTeam;
  for (const EntityHandle& member : player->TagTeamInfo.Characters) {
    tag_team_.push_back(NetworkUtils::GetNetId(member.Get()));
  }
  active_index_ = player->GetActiveCharacterIndex();
}

void PlayerNetworkBehavior::FixedUpdate(float) {
  auto* player = GetEntity().Get<PlayerManagerComponent>();
  if (!player) return;
  if (IsServer()) return CollectSwap(*player);
  // After the network is shut down, `IsServer()` and `IsClient()` both return false. Nothing is
  // received then.
  if (!IsClient()) return;
  // The flag is set before the call, so the setup is attempted once, even if it throws.
  if (!std::exchange(has_team_, true)) InitializeTagTeamEntities();
  is_swap_due_ |= TakeReceived(TAG_TEAM_DIRTY_BIT);
  // An index that is already active needs no swap, except while a swap awaits verification: then
  // `PerformTagTeamSwap` must still see the server's answer.
  is_swap_due_ &= active_index_ != player->GetActiveCharacterIndex() ||
                  player->TagTeamInfo.IsWaitingForVerification;
  if (!is_swap_due_) return;
  // If the swap is not accepted, the flag stays set and the next update tries again with the
  // latest received values.
  is_swap_due_ =
      !player->PerformTagTeamSwap(active_index_, is_swap_after_death_, swap_target_location_);
}

void PlayerNetworkBehavior::CollectSwap(PlayerInfo& player) {
  // Cleared even if the index has changed, because the new index then answers the refused request
  // as well.
  const bool is_refused = std::exchange(player.IsSwapRefused, false);
  if (active_index_ != player.TagTeamInfo.ActiveIndex) {
    active_index_ = player.TagTeamInfo.ActiveIndex;
    is_swap_after_death_ = player.IsSwapAfterDeath;
    swap_target_location_ = player.SwapTargetLocation;
    SetDirtyBit(TAG_TEAM_DIRTY_BIT);
  } else if (is_refused && (GetSyncVarDirtyBits() & TAG_TEAM_DIRTY_BIT) == 0) {
    // The server has refused a swap that the player's device has already shown. Sending the index
    // of the active hero again makes the device undo the swap.
    is_swap_after_death_ = false;
    SetDirtyBit(TAG_TEAM_DIRTY_BIT);
  }
}

void PlayerNetworkBehavior::InitializeTagTeamEntities() {
  std::vector<Entity*> characters;
  for (const InstanceId net_id : tag_team_) {
    Entity* character = GetIdentity().GetClient()->FindLocalObject(net_id);
    if (!character) {
      const std::string text = Format("Could not find tag team entity. netId:{0}", net_id.Value);
      throw LoggedException(text, std::make_exception_ptr(Exception(text)));
    }
    characters.push_back(character);
  }
  PlayerManagerLoader::FinishSetUpPlayerManager(GetEntity(), player_number_,
                                                player_id_ == EMPTY_PLAYER_ID ? "" : player_id_,
                                                player_team_, characters);
}

}  // namespace Vantor
