#pragma once

#include "ai/behavior_trees/behavior_node_type.h"

namespace Pellix {

/// When a node resets its counters and random choices. Checked at the start of each run.
PELLIX_ENUM(ScopeOption,
            Permanent,  // Never.
            Instance,   // Unless the last run was cancelled; a `LimiterNode` only after its limit.
            Process,    // Unless reached since the previous tick began; not in a tree's first tick.
            Open);      // Always.

/// Which updates of its child a `LimiterNode` counts.
PELLIX_ENUM(UpdateOption, OnUpdate, OnSuccess, OnFailure, OnCompletion, OnRunning);

/// Adds the nodes that don't depend on the game, such as timers and sequences.
void AddLibraryNodes(BehaviorNodeTypes& types);

}  // namespace Pellix
