/*
 * Creates the systems that step a battle, registers them with the current simulation and takes
 * them out again when the object goes. The constructor builds the list, prepares the removal and
 * only then adds the systems, so a failure halfway leaves none registered. It also listens for
 * objects left behind and has the spawn manager create them. Scripts wait for a separate call
 * after construction.
 */
#include "battle/battle_sim_systems.h"

#include "ai/behavior_trees/behavior_system.h"
#include "battle/network/network_feature.h"
#include "combat/abilities/ability_sim_component.h"
#include "combat/buffs/buff_sim_component.h"
#include "combat/health/health_sim_system.h"
#include "combat/melee/melee_utils.h"
#include "combat/motion/movement_systems.h"
#include "combat/motion/node_movement_system.h"
#include "combat/motion/rotation_systems.h"
#include "combat/perception/aggro.h"
#include "combat/perception/ai_targeting_component.h"
#include "combat/perception/vision.h"
#include "combat/projectiles/projectile_protection.h"
#include "combat/projectiles/projectile_sim_component.h"
#include "combat/weapons/target_sim_component.h"
#include "combat/weapons/weapon_sim_system.h"
#include "core/host/service.h"
#include "entities/movement/vertical_motion.h"
#include "entities/system_manager.h"
#include "entities/zones/interactables.h"
#include "entities/zones/trigger_zones.h"
#include "game/game_service.h"
#include "game/payloads/combat_payloads.h"
#include "loaders/spawn_manager.h"
#include "match/loading_sim.h"
#include "match/mission_component.h"
#include "script/script_sim_system.h"
#include "teams/cleanup.h"
#include "teams/tag_team_swap_system.h"

namespace Vantor {

// The list's order is the stepping order, so moving an entry changes which system sees another's
// results within the same step.
BattleSimSystems::BattleSimSystems(int players)
    : manager_(Service::GetSim().GetSimSystems()),
      // In the order in which they are stepped.
      systems_(MakeSystems<SimSystem,                      //
                           AggroSystem,                    //
                           BehaviorSystem,                 //
                           CleanupSystem,                  //
                           HealthSimSystem,                //
                           MissionSimSystem,               //
                           MovementSimSystem,              //
                           NodeMovementSystem,             //
                           LevitationSimSystem,            //
                           GravitySimSystem,               //
                           ProjectileProtectionSimSystem,  //
                           ProjectileSimSystem,            //
                           RotationSimSystem,              //
                           TriggerZoneSimSystem,           //
                           WeaponSimSystem,                //
                           MeleeSimSystem,                 //
                           AbilitySimSystem,               //
                           InteractableSimSystem,          //
                           BuffSimSystem,                  //
                           TagTeamSwapSystem,              //
                           ScriptSimSystem,                //
                           NetworkFeatureSystem,           //
                           VisionSimSystem,                //
                           AITargetingSystem,              //
                           ArenaTargetingSimSystem>()) {
  // Appended separately because it takes the number of players as an argument. Being last, it is
  // also the last to be added, which the tests use to make construction fail at the end.
  systems_.push_back(std::make_unique<LoadingSimSystem>(players));
  // Must be set before the first system is added. If adding the fifth one throws, this
  // subscription still takes out the first four; set afterwards, it would leave the manager with
  // pointers to destroyed systems. The callback goes through the whole list, including systems
  // that were not yet added.
  registrations_ = Subscription([this] {
    for (const auto& system : systems_) manager_.RemoveSimSystem(*system);
  });
  for (const auto& system : systems_) manager_.AddSimSystem(*system);
  // Systems ask for a spawn by event, so they needn't know the spawn manager. The object keeps its
  // position and source, but of its rotation only the yaw is used.
  requests_.OnSim(EventId::ObjectLeftBehind, [](const ObjectLeftBehindEventInfo& object) {
    GameService::Get().SpawnManager->SpawnDynamicObject(object.Uid, "", object.Position,
                                                        {0, object.Yaw, 0}, object.Source);
  });
}

void BattleSimSystems::StartScripts() {
  // The cast is unchecked: the system registered under `ScriptSim` must be the `ScriptSimSystem`
  // from the list above, so the two have to change together.
  static_cast<ScriptSimSystem*>(manager_.GetSimSystem(SystemId::ScriptSim))->StartScripts();
}

}  // namespace Vantor
