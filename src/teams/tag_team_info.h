#pragma once

#include <vector>

#include "core/vantor.h"
#include "entities/entity.h"

namespace Vantor {

/// A player's characters, of whom one fights while the others wait on the bench.
struct TagTeamInfo {
  /// A member whose entity was destroyed counts as dead.
  static bool IsDead(const EntityHandle& member);

  bool IsValid() const { return !Characters.empty(); }
  /// Null outside of the team.
  Entity* GetCharacterAt(int index) const;
  Entity* GetActiveCharacter() const { return GetCharacterAt(ActiveIndex); }
  /// The member after the active one, cyclically. With `only_living` never the active one itself:
  /// -1 if there is no other.
  int GetNextIndex(bool only_living) const;

  /// Refused for the active member, an invalid index, and a dead one. But a device also follows the
  /// server to a member who has died right after coming in.
  bool TagIn(int next_index);
  void ReviveAllMembers() const;

  std::vector<EntityHandle> Characters;
  int ActiveIndex = 0;
  /// This simulation has swapped ahead of the one that decides.
  bool IsWaitingForVerification = false;
  /// The active member before the last swap.
  EntityHandle PreviousEntity;
};

}  // namespace Vantor
