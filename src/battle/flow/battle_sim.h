#pragma once

#include <memory>
#include <vector>

#include "entities/entity.h"
#include "game/event_observers.h"

namespace Vantor {

class BattleSimSystems;

/// One simulation's part of a battle: the fields of `GameSim`, the systems, and the entities. That
/// simulation must be the current one when this is created, used and destroyed.
class BattleSim {
 public:
  /// `players`: the number of players that the battle waits for.
  explicit BattleSim(int players);
  BattleSim(const BattleSim&) = delete;
  BattleSim& operator=(const BattleSim&) = delete;
  /// To be destroyed after `DestroyEntities`, and after the map.
  ~BattleSim();

  void StartScripts();
  /// Stops all scripts, and gives every entity of the battle back. The map is still needed.
  void DestroyEntities();

  /// Undoes what the loaders have made of the entity.
  static void TearDownBattleComponents(Entity& entity);
  /// Takes it out of the battle of the current simulation, and lets peers know. A character's
  /// entity stays until the end.
  static void DestroyEntity(Entity& entity);

 private:
  static void OnCharacterStartClient(Entity& entity);
  static void OnDynamicObjectStartClient(Entity& entity);

  std::unique_ptr<BattleSimSystems> systems_;
  /// Those that have left too: shots in flight still name them, so none is reused before the end.
  std::vector<EntityHandle> characters_;
  EventObservers events_;
};

}  // namespace Vantor
