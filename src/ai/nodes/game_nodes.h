#pragma once

#include "ai/behavior_trees/behavior_node_type.h"

namespace Vantor {

/// How far away a target may be.
PELLIX_ENUM(RangeOption, Infinite, Vision, Weapon);
/// Whom a check is about.
PELLIX_ENUM(EntityOption, Self, Target);

// The nodes that know the game. One whose entity lacks a component that it needs fails.

void AddCheckNodes(BehaviorNodeTypes& types);
void AddAttackNodes(BehaviorNodeTypes& types);
void AddMovementNodes(BehaviorNodeTypes& types);
void AddTeamNodes(BehaviorNodeTypes& types);

inline void AddGameNodes(BehaviorNodeTypes& types) {
  AddCheckNodes(types);
  AddAttackNodes(types);
  AddMovementNodes(types);
  AddTeamNodes(types);
}

}  // namespace Vantor
