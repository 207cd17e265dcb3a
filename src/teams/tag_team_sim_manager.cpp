#include "teams/tag_team_sim_manager.h"

#include "combat/health/health_sim_component.h"
#include "combat/motion/node_movement_system.h"
#include "combat/weapons/target_sim_component.h"
#include "core/logging/debug.h"
#include "entities/movement/location.h"
#include "entities/movement/look_sim_component.h"
#include "entities/movement/movement_sim_component.h"
#include "entities/movement/rotation_components.h"
#include "entities/movement/stance_sim_component.h"
#include "entities/nodes/node_movement_component.h"
#include "entities/zones/interactables.h"
#include "game/event_observers.h"
#include "game/game_utils.h"
#include "network/replication/network_utils.h"
#include "teams/bench.h"
#include "teams/tag_team_info.h"
#include "teams/tag_team_swap_component.h"

namespace Vantor {
namespace {

/// Calls `call` with the component `T` of the previous and of the next active hero, if both have
/// this component.
template <class T>
void WithBoth(Entity& previous, Entity& next, auto&& call) {
  T* from = previous.Get<T>();
  T* to = next.Get<T>();
  if (from && to) call(*from, *to);
}

template <class... T>
void HandOver(Entity& previous, Entity& next) {
  (WithBoth<T>(previous, next, [](T& from, T& to) { to.SyncWith(from); }), ...);
}

void TakePlace(Entity& previous, Entity& next) {
  WithBoth<LocationSimComponent>(previous, next, [&](auto& place, auto& own_place) {
    const Vector3 position = place.GetGroundPosition();
    own_place.MoveTo(position);
    WithBoth<MovementSimComponent>(previous, next,
                                   [&](auto& from, auto& to) { to.SyncWith(position, from); });
    WithBoth<NodeMovementComponent>(previous, next, [&](auto& from, auto& to) {
      to.SyncWith(from);
      NodeMovementSystem::MoveUsingLinkPath(next, 0);
    });
  });
  HandOver<InteractableSimComponent>(previous, next);
}

}  // namespace

void TagTeamSimManager::StartAfterDeath(Entity& previous, Entity& next, const Vector3& position) {
  if (auto* location = next.Get<LocationSimComponent>()) location->MoveTo(position);
  WithBoth<NodeMovementComponent>(previous, next, [](auto& from, auto& to) {
    from.SetSpot(nullptr);
    to.SetNodeNetwork();
    to.MoveToAssignedEndpoint(/*should_restore_rotation=*/false);
  });
  if (auto* health = next.Get<HealthSimComponent>()) {
    health->SetTimedInvulnerability(
        GameUtils::GetGameConstantAsFloat("TAG_TEAM_DEATH_SWAP_INVULNERABLE_TIME"));
  }
}

void TagTeamSimManager::AddEntityToTagTeam(TagTeamInfo& team, Entity& entity) {
  team.Characters.emplace_back(&entity);
  if (team.GetActiveCharacter() != &entity) Bench::DeactivateCharacter(entity);
  SendSimEvent(EventId::CharacterAddedToTagTeam, entity);
}

bool TagTeamSimManager::RequestChangeToTagTeam(TagTeamInfo& team, int next_index,
                                               bool is_swap_after_death,
                                               const Vector3& target_position) {
  Entity* previous = team.GetActiveCharacter();
  if (!previous || !team.TagIn(next_index)) return false;
  Entity& next = *team.GetActiveCharacter();
  SwapFromTo(*previous, next, is_swap_after_death, target_position);
  if (auto* swap = next.Get<TagTeamSwapComponent>()) {
    swap->Init(next_index, /*should_run_cooldown=*/true);
  }
  return true;
}

void TagTeamSimManager::SwapFromTo(Entity& previous, Entity& next, bool is_swap_after_death,
                                   const Vector3& target_position) {
  if (const auto* swap = next.Get<TagTeamSwapComponent>()) {
    swap->SendCharacterSwapStartedEvent(previous, is_swap_after_death);
  } else {
    Debug::LogErrorFormat("No swap component on entity during swap! NetId:{0}",
                          NetworkUtils::GetNetId(&next).Value);
  }

  if (is_swap_after_death) {
    StartAfterDeath(previous, next, target_position);
  } else {
    TakePlace(previous, next);
  }
  WithBoth<RotationSimComponent>(previous, next, [](auto& from, auto& to) {
    to.SetCurrentFacing(from.GetCurrentFacingDir());
    to.SetDestinationFacing(from.GetCurrentFacingDir());
  });
  HandOver<LookSimComponent, TargetSimComponent>(previous, next);
  if (auto* stance = next.Get<StanceSimComponent>()) stance->TransitionToIdle();

  Bench::DeactivateCharacter(previous);
  SendSimEvent(EventId::CharacterSwappedOut, previous);
  Bench::ActivateCharacter(next);
  SendSimEvent(EventId::CharacterSwappedIn, next);
}

}  // namespace Vantor
