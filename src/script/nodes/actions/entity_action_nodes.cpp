// Nodes that make an entity fall or turn, highlight it, or play its timelines.

#include "combat/timelines/timeline_sim_manager.h"
#include "content/schema/sheet_id.h"
#include "core/collections/tuples.h"
#include "core/host/service.h"
#include "core/host/view.h"
#include "core/logging/debug.h"
#include "entities/movement/rotation_components.h"
#include "entities/movement/vertical_motion.h"
#include "entities/system_manager.h"
#include "game/event_observers.h"
#include "script/nodes/actions/action_kit.h"
#include "script/nodes/actions/action_nodes.h"

namespace Vantor {

namespace {

/// Does nothing without a system: a server has none for the view.
void Join(SystemBase* system, Entity& entity) {
  // The membership test lets a node trigger repeatedly for one entity without adding it to the
  // system twice.
  if (system && !system->ContainsEntity(entity)) system->AddEntity(entity);
}

// Reuses the entity's gravity component if there is one, so triggering again sets a new target
// height on it. The component is attached and set up before the entity joins the systems, so they
// don't meet an entity without it.
void ApplyGravity(Self self, float final_y, float initial_speed, float acceleration) {
  Entity& entity = Require(self.Entity);
  entity.GetOrAttach<GravitySimComponent>().SetFinalY(final_y, initial_speed, acceleration);
  Join(Service::GetSim().GetSimSystems().GetSimSystem(SystemId::GravitySim), entity);
  Join(Service::GetView().GetViewSystems().GetViewSystem(SystemId::GravityView), entity);
}

/// The entity turns at its own speed.
void SetFacing(Self self, const Vector3& direction) {
  // Entities that have no rotation component are skipped silently.
  auto* rotation = ComponentOf<RotationSimComponent>(self.Entity);
  if (rotation) rotation->SetDestinationFacing(direction);
}

/// Without an entity the event has no payload.
void HighlightEntity(Self self, float x, float y, float z) {
  if (!self.Entity) return SendClientEvent(EventId::EntityHighlighted);
  SendClientEvent(EventId::EntityHighlighted, Pair<Entity*, Vector3>(self.Entity, {x, y, z}));
}

// A missing entity is logged as an error, but an empty id is ignored silently, so the timeline
// port may be left blank.
void TriggerTimeline(Self self, const NameOf<SheetId::ActionTimeline>& id) {
  if (!self.Entity) {
    Debug::LogError(
        "[TriggerTimelineNode] ERROR: No entity defined for script node and ScriptEntity is "
        "undefined.");
  } else if (!id.Get().empty()) {
    GameService::GetSim().TimelineManager->TriggerTimelineAction(*self.Entity, id.Get());
  }
}

// Announces the timeline named at the "Timeline ID" port to the battle's needs, without starting
// it or needing an entity. Does nothing when there are no battle needs.
void PreloadTimeline(Script&, std::string_view id) {
  if (BattleNeeds* needs = GetBattleNeeds()) needs->RegisterTimeline(id);
}

// Ports follow the order of each function's parameters. The name given to `Preloading` must match
// the port in the same entry. Entries with an extra setting spell out `NodeFunction`, because a
// plain braced list can't be followed by a call.
const NodeFunction kEntityActions[] = {
    {"Entities.EntityApplyGravityNode",
     {"Entity", "Final Y", "Initial Speed", "Acceleration"},
     ApplyGravity},
    {"Entities.EntitySetFacingNode", {"Entity", "Direction"}, SetFacing},
    NodeFunction("HighlightEntityNode", {"Entity", "Offset X", "Offset Y", "Offset Z"},
                 HighlightEntity)
        .ClientOnly(),
    NodeFunction("Timeline.TriggerTimelineNode", {"Entity", "Timeline ID"}, TriggerTimeline)
        .Preloading("Timeline ID", PreloadTimeline),
};

}  // namespace

void AddEntityActionNodes(NodeTypes& types) {
  // The names in the table carry their own group, such as "Entities." or "Timeline.", since the
  // prefix here stops at the part common to them.
  types.AddFunctions("Vantor.Script.Nodes.Actions.{0}", kEntityActions);
}

}  // namespace Vantor
