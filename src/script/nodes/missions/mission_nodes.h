#pragma once

namespace Pellix {
class NodeTypes;
}

namespace Vantor {

// Each file of this folder ends with the list of its nodes.
void AddBattleSwitchNodes(Pellix::NodeTypes& types);
void AddGameStateEventNodes(Pellix::NodeTypes& types);
void AddHudNodes(Pellix::NodeTypes& types);
void AddLevelQueryNodes(Pellix::NodeTypes& types);
void AddMissionFlowNodes(Pellix::NodeTypes& types);
void AddPlayerQueryNodes(Pellix::NodeTypes& types);
void AddSpawnNodes(Pellix::NodeTypes& types);

/// What level scripts are made of: they begin and end a mission, bring in its enemies, and ask
/// about its players.
inline void AddMissionNodes(Pellix::NodeTypes& types) {
  AddBattleSwitchNodes(types);
  AddGameStateEventNodes(types);
  AddHudNodes(types);
  AddLevelQueryNodes(types);
  AddMissionFlowNodes(types);
  AddPlayerQueryNodes(types);
  AddSpawnNodes(types);
}

}  // namespace Vantor
