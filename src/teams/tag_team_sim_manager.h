#pragma once

#include "core/vantor.h"
#include "platform/math/vector.h"

namespace Pellix {
class Entity;
}

namespace Vantor {

struct TagTeamInfo;

/// Replaces the active heroes of players in the current simulation (a "swap").
class TagTeamSimManager {
 public:
  /// Adds a character to the team. The first member becomes active, later members are benched.
  static void AddEntityToTagTeam(TagTeamInfo& team, Entity& entity);

  /// Replaces the active hero by the one at `next_index`. Returns false and changes nothing if that
  /// isn't possible. The new hero takes the position of the previous one. After a death, the new
  /// hero starts at `target_position` instead, and is invulnerable for a while.
  static bool RequestChangeToTagTeam(TagTeamInfo& team, int next_index, bool is_swap_after_death,
                                     const Vector3& target_position);
  /// Moves `next`, who replaces the dead hero `previous`, to `position`, and makes him invulnerable
  /// for a while.
  static void StartAfterDeath(Entity& previous, Entity& next, const Vector3& position);

 private:
  static void SwapFromTo(Entity& previous, Entity& next, bool is_swap_after_death,
                         const Vector3& target_position);
};

}  // namespace Vantor
