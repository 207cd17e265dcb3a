#include "teams/tag_team_swap_component.h"

#include "combat/player_orders.h"
#include "entities/nodes/node_movement_component.h"
#include "game/event_observers.h"
#include "game/game_utils.h"
#include "game/payloads/combat_payloads.h"
#include "platform/math/numbers.h"
#include "teams/player_manager_component.h"
#include "teams/tag_team_sim_manager.h"

namespace Vantor {

void TagTeamSwapComponent::Init(int active_character_index, bool should_run_cooldown) {
  desired_character_index_ = active_character_index;
  peer_request_.reset();
  if (!should_run_cooldown) return;
  const float seconds = GameUtils::GetGameConstantAsFloat("TAG_TEAM_SWAP_COOLDOWN");
  cooldown_timer_.Start(Numbers::ToInt64(seconds * 1000), [] {});
}

bool TagTeamSwapComponent::IsSwapAllowed() const {
  return PlayerOrders::CanAct(*GetAttachedEntity()) && IsEnabled() && !IsOnCooldown();
}

bool TagTeamSwapComponent::MakeSwapRequest(const TagTeamInfo& team, int desired_index) {
  if (TagTeamInfo::IsDead(team.GetCharacterAt(desired_index))) return false;
  const bool has_fallen = TagTeamInfo::IsDead(team.GetActiveCharacter());
  if (!has_fallen && !IsSwapAllowed()) return false;
  desired_character_index_ = desired_index;
  version_++;
  return true;
}

void TagTeamSwapComponent::CommandSwapRequest(TagTeamInfo& team, int desired_index) {
  if (MakeSwapRequest(team, desired_index) &&
      TagTeamSimManager::RequestChangeToTagTeam(team, desired_index, /*is_swap_after_death=*/false,
                                                {})) {
    team.IsWaitingForVerification = true;
  }
}

bool TagTeamSwapComponent::RetryPeerRequest(const TagTeamInfo& team) {
  if (!peer_request_) return true;
  // A remote player can't replace a dead hero. The server does this automatically.
  const bool is_possible = !TagTeamInfo::IsDead(team.GetActiveCharacter()) &&
                           !TagTeamInfo::IsDead(team.GetCharacterAt(*peer_request_));
  if (!is_possible || MakeSwapRequest(team, *peer_request_)) peer_request_.reset();
  return is_possible;
}

void TagTeamSwapComponent::SendCharacterSwapStartedEvent(Entity& previous, bool is_autoswap) const {
  SendSimEvent(EventId::CharacterSwapStarted,
               CharacterSwapEventInfo(&previous, GetAttachedEntity(), is_autoswap));
}

void TagTeamSwapComponent::StartPostSwapRecovery() {
  auto* nodes = GetAttachedEntity()->Get<NodeMovementComponent>();
  if (nodes && !std::exchange(is_recovering_, true)) nodes->HookToDisable();
  post_swap_timer_.Start(TAG_TEAM_POST_SWAP_RECOVERY_DURATION,
                         [this] { TryEndPostSwapRecovery(); });
}

void TagTeamSwapComponent::TryEndPostSwapRecovery() {
  const auto* player = PlayerManagerComponent::Of(GetAttachedEntity());
  if (!player || post_swap_timer_.IsRunning() || player->TagTeamInfo.IsWaitingForVerification) {
    return;
  }
  auto* nodes = GetAttachedEntity()->Get<NodeMovementComponent>();
  if (std::exchange(is_recovering_, false) && nodes) nodes->UnhookToEnable();
}

void TagTeamSwapComponent::AddState(StateHash& hash) const {
  EnableDisableComponent::AddState(hash);
  hash.Add(desired_character_index_, peer_request_, is_recovering_, IsOnCooldown());
}

void TagTeamSwapComponent::OnDetached(Entity& entity) {
  EnableDisableComponent::OnDetached(entity);
  desired_character_index_ = version_ = 0;
  peer_request_.reset();
  is_recovering_ = false;
  cooldown_timer_.Stop();
  post_swap_timer_.Stop();
}

}  // namespace Vantor
