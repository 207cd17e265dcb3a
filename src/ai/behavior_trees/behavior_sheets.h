#pragma once

#include "content/schema.h"

namespace Vantor {

// The sheets in the file of a behaviour tree.

PELLIX_ENUM(BehaviorSheetId, Trees, Nodes);

/// `EntryNode`: the index of the root. `DirectDependencies`: the trees to which this tree links.
PELLIX_SHEET(BehaviorSheetId::Trees, TreeColumnId, (EntryNode, Int), (DirectDependencies, Strings));

/// A row's uid is the tree's uid, "_" and the node's index. `ParamNames` is for human readers.
PELLIX_SHEET(BehaviorSheetId::Nodes, NodeColumnId, (Name, String), (Type, String), (Childs, Ints),
             (ParamNames, Strings), (ParamTypes, Strings), (ParamValues, Strings));

}  // namespace Vantor
