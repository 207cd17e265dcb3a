#pragma once

#include "content/schema.h"

namespace Vantor {

// The file of a behaviour tree.

PELLIX_ENUM(BehaviorSheetId, Trees, Nodes);

/// `EntryNode` is the index of the root; the dependencies are the trees that it links in.
PELLIX_SHEET(BehaviorSheetId::Trees, TreeColumnId, (EntryNode, Int), (DirectDependencies, Strings));

/// The uid is the tree's, "_", and the node's index. Names of parameters are only for people.
PELLIX_SHEET(BehaviorSheetId::Nodes, NodeColumnId, (Name, String), (Type, String), (Childs, Ints),
             (ParamNames, Strings), (ParamTypes, Strings), (ParamValues, Strings));

}  // namespace Vantor
