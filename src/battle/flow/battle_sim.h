#pragma once

#include <memory>
#include <vector>

#include "entities/entity.h"
#include "game/event_observers.h"
#include "platform/system/subscription.h"

namespace Vantor {

class BattleSimSystems;

/// One simulation's part of a battle: the fields of `GameSim`, the systems, and the entities. The
/// simulation must be the current one when this is created, used and destroyed.
class BattleSim {
 public:
  /// `players`: the number of players that the battle waits for.
  explicit BattleSim(int players);
  BattleSim(const BattleSim&) = delete;
  BattleSim& operator=(const BattleSim&) = delete;
  /// Call `DestroyEntities` and unload the map before.
  ~BattleSim();

  void StartScripts();
  /// Stops all scripts and destroys all entities of the battle. Call this before unloading the map.
  void DestroyEntities();

  /// Calls the tear-down function of each loader that has set up the entity.
  static void TearDownBattleComponents(Entity& entity);
  /// Removes the entity from the current simulation's battle, and from the peers. A character's
  /// entity object is only released at the end of the battle.
  static void DestroyEntity(Entity& entity);

 private:
  static void OnCharacterStartClient(Entity& entity);
  static void OnDynamicObjectStartClient(Entity& entity);

  std::unique_ptr<BattleSimSystems> systems_;
  /// Includes removed characters: shots in flight still refer to them, so their entities aren't
  /// reused before the battle's end.
  std::vector<EntityHandle> characters_;
  EventObservers events_;
  /// Declared last, to run before the other members are destroyed, even if the constructor throws.
  Subscription cleanup_;
};

}  // namespace Vantor
