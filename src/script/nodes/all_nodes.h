/*
 * Registers all node groups in one table with a single call: first the generic nodes, then
 * actions, missions, queries, staging and tutorials.
 */
#pragma once

#include "script/nodes/actions/action_nodes.h"
#include "script/nodes/generic/generic_nodes.h"
#include "script/nodes/missions/mission_nodes.h"
#include "script/nodes/queries/query_nodes.h"
#include "script/nodes/staging/staging_nodes.h"
#include "script/nodes/tutorials/tutorial_nodes.h"

namespace Vantor {

inline void AddAllNodes(Pellix::NodeTypes& types) {
  Pellix::AddGenericNodes(types);
  AddActionNodes(types);
  AddMissionNodes(types);
  AddQueryNodes(types);
  AddStagingNodes(types);
  AddTutorialNodes(types);
}

}  // namespace Vantor
