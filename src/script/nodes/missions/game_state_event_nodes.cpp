// Nodes that fire when a battle has loaded, and when its player answers a screen.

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
  types.Add<OnExpectedIdBaseEventNode>("Vantor.Script.Nodes.Events.UI.OnButtonPressedEventNode",
                                       EventId::ButtonPressed, "Pressed", "Button Name",
                                       "Expected Button ID");
}

}  // namespace Vantor
