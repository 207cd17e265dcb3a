#pragma once

#include <string_view>
#include <vector>

#include "battle/battle_sim_systems.h"
#include "core/time/time_observers.h"

namespace Vantor {

class ActionPoint;
class MapDatabase;

/// Provisional: a `MapWalk` in one simulation, which is the current one when it is made and when it
/// goes. It stands in for the battle's spawning and for the heroes' minds.
class SimWalk final : private ISimTimeObserver {
 public:
  /// Builds the map and asks for its scripts. Nothing moves yet.
  SimWalk(const MapDatabase& map, std::string_view override_script_id);
  SimWalk(const SimWalk&) = delete;
  SimWalk& operator=(const SimWalk&) = delete;
  ~SimWalk();

  /// Once, when no script is loading any more.
  void Start();

  struct Hero {
    EntityHandle Body;
    /// How long it stays where it is, in milliseconds.
    int RestTime = 0;
  };
  const std::vector<Hero>& GetHeroes() const { return heroes_; }
  /// The map's dynamic objects.
  const std::vector<EntityHandle>& GetObjects() const { return objects_; }

 private:
  void OnSimTime(uint32_t dt) override;

  Entity& CreateEntity();
  void SpawnObjects();
  void SpawnHero(std::string_view uid, std::string_view groups, const ActionPoint& start);
  /// Raises the weapon if the enemy can be seen.
  static void LookOut(Entity& hero, const Entity& enemy);
  static void WalkOn(Entity& hero);
  void Think(Hero& hero, int dt);

  BattleSimSystems systems_;
  std::vector<EntityHandle> entities_;  // All that were made here.
  std::vector<Hero> heroes_;
  std::vector<EntityHandle> objects_;
};

}  // namespace Vantor
