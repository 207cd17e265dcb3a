#pragma once

#include "core/vantor.h"
#include "platform/math/vector.h"

namespace Pellix {
class Entity;
}

namespace Vantor {

struct TagTeamInfo;

/// Carries swaps out in the current simulation; `TagTeamSwapComponent` is where they are asked for.
class TagTeamSimManager {
 public:
  /// The first member is active, all later ones go to the bench.
  static void AddEntityToTagTeam(TagTeamInfo& team, Entity& entity);

  /// False, without any change, if that member can't come in. He takes over the position of the
  /// leaving one; but after a death he begins at `target_position`, and is invulnerable for a
  /// while.
  static bool RequestChangeToTagTeam(TagTeamInfo& team, int next_index, bool is_swap_after_death,
                                     const Vector3& target_position);

 private:
  static void SwapFromTo(Entity& previous, Entity& next, bool is_swap_after_death,
                         const Vector3& target_position);
};

}  // namespace Vantor
