#pragma once

#include "content/schema.h"

namespace Pellix {

// A script's file: its nodes, and how they are connected. The order of the rows matters.

PELLIX_ENUM(ScriptSheetId, Nodes, Connections);

/// The uid is the node's id. The three `Param` lists belong together, entry for entry.
PELLIX_SHEET(ScriptSheetId::Nodes, NodesColumnId, (Type, String), (PortCount, Int),
             (PortCountSecondary, Int), (ParamNames, Strings), (ParamTypes, Strings),
             (ParamValues, Strings), (ComparisonOutputs, Strings));

PELLIX_SHEET(ScriptSheetId::Connections, ConnectionsColumnId, (Type, String), (SourceNode, Int),
             (SourcePortName, String), (TargetNode, Int), (TargetPortName, String),
             (IsDisabled, Bool));

/// The class of connections that carry flow; "BinderConnection<float>" carries floats.
inline constexpr std::string_view kFlowConnection = "Pellix.Script.BinderConnection";

}  // namespace Pellix
