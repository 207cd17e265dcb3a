#include "network/behaviors/behavior_sets.h"

#include "combat/entity_utils.h"
#include "core/host/service.h"
#include "entities/movement/movement_sim_component.h"
#include "entities/nodes/node_movement_component.h"
#include "network/behaviors/ability_network_behavior.h"
#include "network/behaviors/buff_network_behavior.h"
#include "network/behaviors/character_network_behavior.h"
#include "network/behaviors/character_state_network_behavior.h"
#include "network/behaviors/desync_detection_network_behavior.h"
#include "network/behaviors/disable_network_behavior.h"
#include "network/behaviors/dynamic_object_network_behavior.h"
#include "network/behaviors/group_network_behavior.h"
#include "network/behaviors/health_network_behavior.h"
#include "network/behaviors/interactable_network_behavior.h"
#include "network/behaviors/last_network_behavior.h"
#include "network/behaviors/loading_network_behavior.h"
#include "network/behaviors/look_network_behavior.h"
#include "network/behaviors/mission_network_behavior.h"
#include "network/behaviors/movement_network_behavior.h"
#include "network/behaviors/network_transform.h"
#include "network/behaviors/node_movement_network_behavior.h"
#include "network/behaviors/passive_network_behavior.h"
#include "network/behaviors/player_network_behavior.h"
#include "network/behaviors/squad_network_behavior.h"
#include "network/behaviors/stance_network_behavior.h"
#include "network/behaviors/swap_network_behavior.h"
#include "network/behaviors/weapon_network_behavior.h"
#include "network/replication/network_component.h"

namespace Vantor {

template <class... Behaviors>
static void Add(NetworkComponent& network) {
  (network.AddBehavior<Behaviors>(), ...);
}

NetworkComponent& AddNetworkBehaviors(Entity& entity, NetworkSheet sheet, int row_id) {
  auto& network = entity.Attach<NetworkComponent>();
  network.Identity.AssetId = {static_cast<uint8_t>(sheet), static_cast<uint32_t>(row_id)};
  // The network behaviours of an entity are sent and read in the order in which they are added
  // here. This order must be the same on the server and on clients.
  switch (sheet) {
    case NetworkSheet::Character:
      // Heroes can run right after they have used their ability, but can't use it during a run. If
      // the server receives both orders together, the ability must therefore come first.
      Add<LoadingNetworkBehavior, AbilityNetworkBehavior>(network);
      if (!entity.Has<MovementSimComponent>()) {
        Add<NetworkTransform>(network);
      } else if (entity.Has<NodeMovementComponent>()) {
        Add<NodeMovementNetworkBehavior>(network);
      } else {
        Add<MovementNetworkBehavior>(network);
      }
      Add<BuffNetworkBehavior,             //
          CharacterNetworkBehavior,        //
          StanceNetworkBehavior,           //
          WeaponNetworkBehavior,           //
          PassiveNetworkBehavior,          //
          InteractableNetworkBehavior,     //
          HealthNetworkBehavior,           //
          LookNetworkBehavior,             //
          GroupNetworkBehavior,            //
          SwapNetworkBehavior,             //
          DisableNetworkBehavior,          //
          CharacterStateNetworkBehavior,   //
          DesyncDetectionNetworkBehavior,  //
          LastNetworkBehavior>             //
          (network);
      break;
    case NetworkSheet::Player:
      Add<PlayerNetworkBehavior, SquadNetworkBehavior>(network);
      break;
    case NetworkSheet::DynamicObject:
      Add<DynamicObjectNetworkBehavior, GroupNetworkBehavior, LastNetworkBehavior>(network);
      break;
    case NetworkSheet::Mission:
      Add<MissionNetworkBehavior>(network);
      break;
    case NetworkSheet::MovementNode:
    case NetworkSheet::Invalid:
      // Entities of these kinds have no network behaviours, so they needn't be updated.
      return network;
  }
  network.Awake();
  EntityUtils::AddToSimSystem(SystemId::NetworkSim, entity);
  if (Service::GetSim().IsClient()) EntityUtils::AddToTrueSystem(SystemId::NetworkTrue, entity);
  return network;
}

}  // namespace Vantor
