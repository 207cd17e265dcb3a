// Nodes that change where characters can walk.

#include <algorithm>

#include "entities/nodes/node_network_manager.h"
#include "script/node_kit.h"
#include "script/nodes/actions/action_nodes.h"

namespace Vantor {

namespace {

/// Whatever their order and number. No list is as good as an empty one.
bool HasSameTags(const NodeLink& link, const ListValue<TextValue>& tags) {
  if (!tags) return link.RestrictionTags.empty();
  const auto is_on_link = [&](const TextValue& tag) {
    return link.RestrictionTags.contains(tag.Get());
  };
  const auto is_listed = [&](std::string_view tag) {
    return std::ranges::find(*tags, tag, &TextValue::Get) != tags->end();
  };
  return std::ranges::all_of(*tags, is_on_link) &&
         std::ranges::all_of(link.RestrictionTags, is_listed);
}

/// Opens or closes the first link of a type that leaves a point and is for these tags.
template <bool is_enabled>
void SwitchLink(const TextValue& point_id, const NameOf<&kOneOf<NodeLinkType>>& link_type,
                const ListValue<TextValue>& tags) {
  const NodeNetworkManager* networks = NodeNetworkManager::GetCurrent();
  const NodePoint* point = networks ? networks->GetPoint(point_id.Get()) : nullptr;
  if (!point) return;
  NodeLink* link =
      point->GetOutgoingLink(ParseMember<NodeLinkType>(link_type),
                             [&](const NodeLink& other) { return HasSameTags(other, tags); });
  if (link) link->SetEnabled(is_enabled);
}

const NodeFunction kMovementActions[] = {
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
