// Nodes that act on the body of an entity.

#include "core/host/service.h"
#include "core/host/view.h"
#include "entities/movement/vertical_motion.h"
#include "entities/system_manager.h"
#include "script/node_kit.h"
#include "script/nodes/actions/action_nodes.h"

namespace Vantor {

namespace {

/// A program that shows nothing has no systems for the view.
void Join(SystemBase* system, Entity& entity) {
  if (system && !system->ContainsEntity(entity)) system->AddEntity(entity);
}

void ApplyGravity(Self self, float final_y, float initial_speed, float acceleration) {
  Entity& entity = Require(self.Entity);
  entity.GetOrAttach<GravitySimComponent>().SetFinalY(final_y, initial_speed, acceleration);
  Join(Service::GetSim().GetSimSystems().GetSimSystem(SystemId::GravitySim), entity);
  Join(Service::GetView().GetViewSystems().GetViewSystem(SystemId::GravityView), entity);
}

const NodeFunction kEntityActions[] = {
    {"EntityApplyGravityNode",
     {"Entity", "Final Y", "Initial Speed", "Acceleration"},
     ApplyGravity},
};

}  // namespace

void AddEntityActionNodes(NodeTypes& types) {
  types.AddFunctions("Vantor.Script.Nodes.Actions.Entities.{0}", kEntityActions);
}

}  // namespace Vantor
