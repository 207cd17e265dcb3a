// Nodes that fire when a battle has loaded, and when its briefing has been read.

#include "game/event_id.h"
#include "script/node_kit.h"
#include "script/nodes/missions/mission_nodes.h"
#include "script/nodes/queries/payload_event_nodes.h"

namespace Vantor {

void AddGameStateEventNodes(NodeTypes& types) {
  types.Add<BaseEventNode>("Vantor.Script.Nodes.Events.GameState.OnMapLoadedEventNode",
                           EventId::MapLoaded, "Map Loaded");
  types.Add<OnExpectedIdBaseEventNode>("Vantor.Script.Nodes.Events.UI.OnScreenClosedEventNode",
                                       EventId::UIScreenClosedTutorial, "Closed", "Asset Name",
                                       "Expected Screen ID");
}

}  // namespace Vantor
