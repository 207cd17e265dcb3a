#pragma once

#include <span>
#include <string_view>

#include "core/vantor.h"

namespace Pellix {
class Entity;
}

namespace Vantor {

// Loaders for the entities that represent the mission and its players. They work in the current
// simulation, which must have a `BattleContext`.

class MissionLoader {
 public:
  static void SetUpMission(Entity& entity);
  static void TearDownMission(Entity& entity);
};

class PlayerManagerLoader {
 public:
  /// For the authoritative simulation. `characters`: the tag team, its first member active.
  /// `squad`: a row of the sheet `Squads`, or empty.
  static void SetUpPlayerManager(Entity& entity, int player_number, std::string_view player_id,
                                 char player_team, std::span<Entity* const> characters,
                                 std::string_view squad, bool has_auto_revive);

  // For a client's simulation. Call `FinishSetUpPlayerManager` once all characters exist.
  static void SetUpPlayerManager(Entity& entity, bool has_auto_revive);
  static void FinishSetUpPlayerManager(Entity& entity, int player_number,
                                       std::string_view player_id, char player_team,
                                       std::span<Entity* const> characters);

  static void TearDownPlayerManager(Entity& entity);
};

}  // namespace Vantor
