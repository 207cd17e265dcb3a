#pragma once

#include <cstdint>

#include "combat/health/health_sim_component.h"
#include "entities/characters/character_component.h"
#include "match/loading_sim.h"

namespace Vantor {

/// Orders for a hero. For swaps see `TagTeamSwapComponent`.
enum class HeroOrder : uint8_t { Fire, TakeCover, UseAbility, Run };

/// The rules for orders to an entity, used by the buttons, the AI, and the server of a match, which
/// does not trust devices.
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
  /// On the server `HasBegun` decides. A device may receive a character's actions before the
  /// message that it is in play.
  static bool IsTime(const Entity& entity, bool is_server) {
    return is_server ? HasBegun(entity) : entity.Is(&CharacterComponent::IsInPlay);
  }
  /// Only living characters in play can act. After a swap, orders for the previous one may still
  /// arrive: they are silently dropped.
  static bool CanAct(const Entity& entity) { return HealthSimComponent::CanFight(entity); }
};

}  // namespace Vantor
