#pragma once

#include <vector>

#include "core/vantor.h"
#include "entities/entity.h"

namespace Vantor {

/// A player's characters, of which one is active while the others are benched.
struct TagTeamInfo {
  /// A member whose entity was destroyed counts as dead.
  static bool IsDead(const EntityHandle& member);

  bool IsValid() const { return !Characters.empty(); }
  /// Null for an invalid index.
  Entity* GetCharacterAt(int index) const;
  Entity* GetActiveCharacter() const { return GetCharacterAt(ActiveIndex); }
  /// The index of the hero after the active one; the first follows after the last. With
  /// `only_living`, dead heroes are skipped, and the result is -1 if no other hero is alive.
  int GetNextIndex(bool only_living) const;

  /// Makes another hero active. Returns false if the hero doesn't exist or is already active. The
  /// authoritative simulation also refuses dead heroes. Clients accept them, because they follow
  /// the server.
  bool TagIn(int next_index);
  void ReviveAllMembers() const;

  std::vector<EntityHandle> Characters;
  int ActiveIndex = 0;
  /// Whether a swap was already carried out in this simulation, but not confirmed by the
  /// authoritative one yet.
  bool IsWaitingForVerification = false;
  /// The hero who was active before the last swap.
  EntityHandle PreviousEntity;
};

}  // namespace Vantor
