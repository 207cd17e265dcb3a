// Nodes that move characters, and change where they can walk.

#include <algorithm>

#include "content/schema/shared_names.h"
#include "core/logging/debug.h"
#include "entities/movement/location.h"
#include "entities/movement/movement_sim_component.h"
#include "entities/nodes/node_movement_component.h"
#include "entities/nodes/node_network_manager.h"
#include "network/replication/network_utils.h"
#include "script/nodes/actions/action_nodes.h"
#include "script/nodes/node_kit.h"

namespace Vantor {

namespace {

/// Ignores the order and repetitions. A missing list counts as empty.
bool HasSameTags(const NodeLink& link, const ListValue<TextValue>& tags) {
  // Without a list, only a link that has no restriction tags matches.
  if (!tags) return link.RestrictionTags.empty();
  const auto is_on_link = [&](const TextValue& tag) {
    return link.RestrictionTags.contains(tag.Get());
  };
  const auto is_listed = [&](std::string_view tag) {
    return std::ranges::find(*tags, tag, &TextValue::Get) != tags->end();
  };
  // Both directions are needed. For a link tagged {a, b}, the list {a} passes the first test and
  // fails the second; for a link tagged {a}, the list {a, b} fails the first. The list {a, a}
  // matches the link {a}.
  return std::ranges::all_of(*tags, is_on_link) &&
         std::ranges::all_of(link.RestrictionTags, is_listed);
}

/// Opens or closes the point's first outgoing link that has this type and exactly these tags.
template <bool is_enabled>
void SwitchLink(const NameOf<&kMapNode>& point_id, const NameOf<&kOneOf<NodeLinkType>>& link_type,
                const ListValue<TextValue>& tags) {
  // Without a current network or a point of this id, the node does nothing and logs nothing.
  const NodeNetworkManager* networks = NodeNetworkManager::GetCurrent();
  const NodePoint* point = networks ? networks->GetPoint(point_id.Get()) : nullptr;
  if (!point) return;
  NodeLink* link =
      point->GetOutgoingLink(ParseMember<NodeLinkType>(link_type),
                             [&](const NodeLink& other) { return HasSameTags(other, tags); });
  // Only this one link is switched. A link that leads back from the other point is a separate one
  // and keeps its state. If no link matched, nothing changes.
  if (link) link->SetEnabled(is_enabled);
}

/// Sends a character straight to an endpoint, whatever links there are.
void AssignMovement(Script& script, Self self, const NameOf<&kMapNode>& point_id) {
  // Comes before everything else, so a client without authority logs the error and leaves the
  // character's target alone.
  if (!NetworkUtils::IsAuthoritativeSim()) {
    Debug::LogError("Client as non-authoritative sim using AssignMovementNode in networked mode!");
    return;
  }
  const NodeNetworkManager* networks = NodeNetworkManager::GetCurrent();
  auto* walk = ComponentOf<NodeMovementComponent>(self.Entity);
  // A missing network or movement component ends the node silently; only a bad point id is logged
  // below.
  if (!networks || !walk) return;
  NodePoint* point = networks->GetPoint(point_id.Get());
  if (!point || point->Type != NodePointType::Endpoint) {
    // The character then goes on to his previous endpoint.
    Debug::LogErrorFormat("AssignMovementNode of {0}: \"{1}\" is no endpoint for {2}",
                          script.GetName(), point_id.Get(), self.Entity->ToText());
  }
  // Also reached after the error above, with a null point or one of another type, so
  // AssignTargetNode has to accept both.
  walk->AssignTargetNode(point);
  // Must follow the assignment, since it sets off for whatever endpoint is assigned at that
  // moment.
  walk->MoveToAssignedEndpoint(false);
}

// Places an entity directly, without walking. It must have a movement component that is switched
// off, and a location component.
void SetEntityPosition(Self self, const Vector3& position) {
  const auto* movement = ComponentOf<MovementSimComponent>(self.Entity);
  auto* location = ComponentOf<LocationSimComponent>(self.Entity);
  // The null test comes first because IsEnabled is called on the same pointer. One warning covers
  // all three cases: no movement component, movement still enabled, and no location component.
  if (!movement || movement->IsEnabled() || !location) {
    Debug::LogWarning(
        "[SetEntityPositionNode]: Entities must have MovementSimComponent disabled to set "
        "position!");
    return;
  }
  // The simulated location is moved first, then the view's. The view component is optional, and
  // without it only the simulation changes.
  location->MoveTo(position);
  if (auto* view = self.Entity->Get<LocationViewComponent>()) view->MoveTo(position);
}

// The last two rows take the same inputs and differ only in the template argument, which is the
// value passed to SetEnabled.
const NodeFunction kMovementActions[] = {
    {"AssignMovementNode", {"Entity", "MovementNode Id"}, AssignMovement},
    {"SetEntityPositionNode", {"Entity", "Position"}, SetEntityPosition},
    {"ActivateMovementLinkNode",
     {"MovementNode Id", "LinkType", "RestrictionTags"},
     SwitchLink<true>},
    {"DeactivateMovementLinkNode",
     {"MovementNode Id", "LinkType", "RestrictionTags"},
     SwitchLink<false>},
};

}  // namespace

void AddMovementActionNodes(NodeTypes& types) {
  types.AddFunctions("Vantor.Script.Nodes.Actions.Movement.{0}", kMovementActions);
}

}  // namespace Vantor
