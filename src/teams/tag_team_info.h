#pragma once

#include <vector>

#include "core/vantor.h"
#include "entities/entity.h"

namespace Vantor {

/// A player's characters, of whom one fights while the others wait on the bench.
struct TagTeamInfo {
  /// A member whose entity is gone counts as dead.
  static bool IsDead(const EntityHandle& member);

  bool IsValid() const { return !Characters.empty(); }
  /// Null outside of the team.
  Entity* GetCharacterAt(int index) const;
  Entity* GetActiveCharacter() const { return GetCharacterAt(ActiveIndex); }
  /// Who follows the active one, round and round. Among the living that is never he himself: -1 if
  /// there is no other.
  int GetNextIndex(bool only_living) const;

  /// Refused for the active member, one that does not exist, and a dead one. But a device follows
  /// also to somebody who has fallen as soon as he came in.
  bool TagIn(int next_index);
  void ReviveAllMembers() const;

  std::vector<EntityHandle> Characters;
  int ActiveIndex = 0;
  /// This simulation has swapped ahead of the one that decides.
  bool IsWaitingForVerification = false;
  /// Who was active before the last swap.
  EntityHandle PreviousEntity;
};

}  // namespace Vantor
