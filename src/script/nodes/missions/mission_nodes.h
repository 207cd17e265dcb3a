#pragma once

namespace Pellix {
class NodeTypes;
}

namespace Vantor {

// Each function adds the nodes of the file that defines it.

void AddBattleSwitchNodes(Pellix::NodeTypes& types);
void AddHudNodes(Pellix::NodeTypes& types);
void AddMissionFlowNodes(Pellix::NodeTypes& types);
void AddSpawnNodes(Pellix::NodeTypes& types);

/// Nodes for level scripts: they begin and end a mission, spawn its enemies, and control the HUD.
inline void AddMissionNodes(Pellix::NodeTypes& types) {
  AddBattleSwitchNodes(types);
  AddHudNodes(types);
  AddMissionFlowNodes(types);
  AddSpawnNodes(types);
}

}  // namespace Vantor
