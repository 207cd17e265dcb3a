#pragma once

#include <cstdint>

#include "combat/health/health_sim_component.h"
#include "entities/characters/character_component.h"
#include "match/loading_sim.h"

namespace Vantor {

/// What a hero can be told to do. Of a swap his `TagTeamSwapComponent` knows.
enum class HeroOrder : uint8_t { Fire, TakeCover, UseAbility, Run };

/// What somebody who leads an entity may do with it, whatever his device says. The buttons ask
/// here, the computer's minds, and the server of a match.
class PlayerOrders {
 public:
  /// Whether the hero may do that now. On the server a device's order can come a little before its
  /// time, so it is kept and asked about again.
  static bool IsAllowed(const Entity& hero, HeroOrder order);

  /// A hero's orders wait for the end of the intro: until then an opponent may still be loading.
  static bool HasBegun(const Entity& entity) {
    const auto* loading = entity.Get<LoadingSimComponent>();
    return !loading || loading->HasStarted();
  }
  /// On the server that is up to `HasBegun`. A device may hear what somebody does before it hears
  /// that he has come in.
  static bool IsTime(const Entity& entity, bool is_server) {
    return is_server ? HasBegun(entity) : entity.Is(&CharacterComponent::IsInPlay);
  }
  /// Only the one who is in play and lives acts. After a swap orders for the other may still be on
  /// their way: they are dropped without a word.
  static bool CanAct(const Entity& entity) { return HealthSimComponent::CanFight(entity); }
};

}  // namespace Vantor
