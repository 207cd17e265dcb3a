// Nodes for characters that enter or leave a trigger zone.

#include "content/schema/sheet_id.h"
#include "entities/map/sim_map.h"
#include "game/game_service.h"
#include "script/nodes/node_kit.h"
#include "script/nodes/queries/base_event_node.h"
#include "script/nodes/queries/query_nodes.h"

namespace Vantor {

namespace {

/// Fires for the named zone, or else for the zone that the script belongs to.
class TriggerZoneEventNode final : public BaseEventNode {
 public:
  using BaseEventNode::BaseEventNode;

 private:
  // Stores the entity only after the zone is found to be the right one, so `Entity` keeps the
  // value of the last accepted event. That value may be null.
  bool Accept(Object* cookie) override {
    const auto* trigger = dynamic_cast<TriggerEventData*>(cookie);
    if (!trigger || !IsMeant(trigger->Uid)) return false;
    entity_.Value = trigger->Entity;
    return true;
  }

  bool IsMeant(std::string_view zone_uid) const {
    const TextValue named = zone_id_.GetValue();
    // A named zone is compared by uid alone, so no map is needed.
    if (!named.Get().empty()) return named.Get() == zone_uid;
    SimMap* map = GameService::GetSim().Map.Get();
    const TriggerZone* zone = map ? map->GetTriggerZoneManager().Find(zone_uid) : nullptr;
    // The zone's entity is checked for null because a script may have no entity either, and two
    // nulls would otherwise match.
    return zone && zone->GetEntity() && zone->GetEntity() == GetScript().GetEntity();
  }

  NameInput<MapSheetId::TriggerZones> zone_id_{this, "TriggerZone ID"};
  StoredOutput<Entity*> entity_{this, "Entity"};
};

}  // namespace

// Both nodes share one class and differ only in the event they wait for and the name of the output
// that fires.
void AddTriggerZoneEventNodes(NodeTypes& types) {
  types.Add<TriggerZoneEventNode>("Vantor.Script.Nodes.Events.TriggerZones.OnEnterEventNode",
                                  EventId::TriggerZoneEntered, "Entered");
  types.Add<TriggerZoneEventNode>("Vantor.Script.Nodes.Events.TriggerZones.OnExitEventNode",
                                  EventId::TriggerZoneExited, "Exited");
}

}  // namespace Vantor
