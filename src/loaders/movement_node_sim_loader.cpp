#include "loaders/movement_node_sim_loader.h"

#include "entities/movement/location.h"
#include "entities/nodes/node_network_manager.h"
#include "entities/nodes/node_point_component.h"

namespace Vantor {

void MovementNodeSimLoader::SetUpMovementNode(Entity& entity, NodePoint& point) {
  auto& location = entity.Attach<LocationSimComponent>();
  location.MoveTo(point.Position);
  location.GetSimObject()->SetName(point.Id);
  location.GetSimObject()->SetRotation(Quaternion::FromAxis(point.Facing, Vector3::Up()));
  NodeNetworkManager::GetCurrent()->SetNodeEntity(point, entity);
}

void MovementNodeSimLoader::TearDownMovementNode(Entity& entity) {
  entity.Detach<LocationSimComponent>();
  entity.Detach<NodePointComponent>();
}

}  // namespace Vantor
