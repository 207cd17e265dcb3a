#include "teams/tag_team_swap_system.h"

#include "game/payloads/combat_payloads.h"
#include "teams/player_manager_component.h"
#include "teams/tag_team_swap_component.h"

namespace Vantor {

static TagTeamSwapComponent* FindSwapComponent(const Entity* character) {
  return character ? character->Get<TagTeamSwapComponent>() : nullptr;
}

int TagTeamSwapSystem::GetActiveCharacterSwapRequestIndex(const TagTeamInfo& team) {
  const TagTeamSwapComponent* swap = FindSwapComponent(team.GetActiveCharacter());
  return swap ? swap->GetDesiredCharacterIndex() : -1;
}

void TagTeamSwapSystem::OnSystemRegistered() {
  events_.OnSim(EventId::CharacterDeathTriggered, [](Entity& dead) {
    auto* player = PlayerManagerComponent::Of(&dead);
    if (player && player->TagTeamInfo.GetActiveCharacter() == &dead) {
      player->RunAutoswapTimerOnDeath();
    }
  });
  events_.OnSim(EventId::CharacterSwapStarted, [](const CharacterSwapEventInfo& info) {
    if (auto* swap = FindSwapComponent(info.NewEntity)) swap->StartPostSwapRecovery();
  });
  events_.OnSim(EventId::CharacterSwapped, [](const CharacterSwapEventInfo& info) {
    if (auto* swap = FindSwapComponent(info.NewEntity)) swap->TryEndPostSwapRecovery();
  });
}

void TagTeamSwapSystem::OnSystemSimTime(uint32_t, Entity& entity) {
  auto* player = entity.Get<PlayerManagerComponent>();
  auto* swap = player ? FindSwapComponent(player->TagTeamInfo.GetActiveCharacter()) : nullptr;
  if (!swap) return;
  if (!swap->RetryPeerRequest(player->TagTeamInfo)) player->IsSwapRefused = true;
  // If the requested hero is already active, this call only confirms the swap.
  player->PerformTagTeamSwap(swap->GetDesiredCharacterIndex(), /*is_swap_after_death=*/false, {});
}

}  // namespace Vantor
