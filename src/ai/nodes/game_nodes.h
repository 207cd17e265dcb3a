#pragma once

#include "ai/behavior_trees/behavior_node_type.h"

namespace Vantor {

/// How far away a target may be.
PELLIX_ENUM(RangeOption, Infinite, Vision, Weapon);
/// The entity that a check is about.
PELLIX_ENUM(EntityOption, Self, Target);

// The game's own nodes. Most fail if their entity lacks a necessary component.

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
