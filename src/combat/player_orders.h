#pragma once

#include <cstdint>

#include "combat/health/health_sim_component.h"
#include "entities/characters/character_component.h"
#include "match/loading_sim.h"
#include "match/running_battle.h"

namespace Vantor {

/// What a player can order a hero to do, except for swaps and interactions, whose components check
/// the orders themselves.
enum class HeroOrder : uint8_t { Fire, TakeCover, UseAbility, Run };

/// Decides whether an entity can follow an order now. The match server also checks this, because it
/// doesn't trust the players' devices.
class PlayerOrders {
 public:
  /// Whether the hero can follow the order now. If not, but `CanAct` is true, the server keeps a
  /// player's order and tries it again.
  static bool IsAllowed(const Entity& hero, HeroOrder order);

  /// Whether the battle has begun for the entity: the players have loaded or timed out, and the
  /// intro of a match is over.
  static bool HasBegun(const Entity& entity) {
    const auto* loading = entity.Get<LoadingSimComponent>();
    return !loading || loading->HasStarted();
  }
  /// Whether an action from the network can be applied to the entity yet. On the server, the battle
  /// must be running: actions that arrive after its decision are never applied. On a client, the
  /// character must be in play.
  static bool CanApplyYet(const Entity& entity, bool is_server) {
    return is_server ? HasBegun(entity) && !RunningBattle::HasMissionEnded()
                     : entity.Is(&CharacterComponent::IsActive);
  }
  /// Whether the character is alive and in play. The server may also receive orders for others,
  /// such as one that was just swapped out.
  static bool CanAct(const Entity& entity) { return HealthSimComponent::CanFight(entity); }
};

}  // namespace Vantor
