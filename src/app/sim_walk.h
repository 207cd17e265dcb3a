#pragma once

#include <string_view>
#include <vector>

#include "battle/battle_sim_systems.h"
#include "core/time/time_observers.h"
#include "entities/event_registration.h"

namespace Vantor {

class ActionPoint;
class MapDatabase;
class NodeLink;

/// Provisional: a `MapWalk` in one simulation, which is the current one when it is made and when it
/// goes. It stands in for the battle's spawning, for the heroes' minds, and for the scripts of the
/// gate and its wheel.
class SimWalk final : private ISimTimeObserver, private IEventObserver {
 public:
  SimWalk(const MapDatabase& map, std::string_view override_script_id);
  SimWalk(const SimWalk&) = delete;
  SimWalk& operator=(const SimWalk&) = delete;
  ~SimWalk();

  struct Hero {
    EntityHandle Body;
    /// How long it stays where it is, in milliseconds.
    int RestTime = 0;
  };
  const std::vector<Hero>& GetHeroes() const { return heroes_; }
  /// The map's dynamic objects.
  const std::vector<EntityHandle>& GetObjects() const { return objects_; }
  bool IsGateOpen() const { return is_gate_open_; }

 private:
  void OnSimTime(uint32_t dt) override;
  EatResponse OnEvent(int id, Object* cookie) override;

  Entity& CreateEntity();
  void SpawnObjects();
  void SpawnHero(std::string_view uid, std::string_view groups, const ActionPoint& start);
  void SetUpGate(Entity& gate);
  void SetGateOpen(bool is_open);
  /// Raises the weapon if the enemy can be seen.
  static void LookOut(Entity& hero, const Entity& enemy);
  static void WalkOn(Entity& hero);
  void Think(Hero& hero, int dt);

  BattleSimSystems systems_;
  std::vector<EntityHandle> entities_;  // All that were made here.
  std::vector<Hero> heroes_;
  std::vector<EntityHandle> objects_;

  EntityHandle gate_;
  std::vector<NodeLink*> gate_links_;  // Those that lead through it.
  bool is_gate_open_ = false;

  static constexpr EventId EVENTS[] = {EventId::TriggerZoneEntered, EventId::TriggerZoneExited,
                                       EventId::InteractionTimerCompleted};
  EventRegistration registration_{this, EVENTS};
};

}  // namespace Vantor
