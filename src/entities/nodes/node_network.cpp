/*
 * Builds the graph on which entities walk, and decides which links and cover spots are open to
 * them. Points and links refer to each other by plain pointers and references, which stay valid
 * because a deque doesn't move its elements when it grows at the end. An endpoint knows its spots
 * only through its outgoing links, while the claim is stored in the spot itself.
 */
#include "entities/nodes/node_network.h"

#include <algorithm>

#include "entities/characters/tag_sim_component.h"
#include "entities/entity.h"
#include "entities/state_hash.h"
#include "game/event_observers.h"
#include "platform/math/trigonometry.h"

namespace Vantor {

NodePoint::NodePoint(const NodeNetwork& network, std::string id, NodePointType type,
                     const Vector3& position, float facing)
    : Network(network),
      Id(std::move(id)),
      Type(type),
      Position(position),
      Facing(facing),
      Normal{Sin(facing * RADIANS_PER_DEGREE), 0, Cos(facing * RADIANS_PER_DEGREE)} {}

bool NodePoint::HasSpot(const NodePoint& spot) const {
  return std::any_of(OutgoingLinks.begin(), OutgoingLinks.end(),
                     [&](const NodeLink* link) { return &link->Destination == &spot; });
}

// Any free crouching spot wins over a standing one; within a type, the order of the links decides.
// A standing spot is thus returned only if each crouching one is claimed or there is none.
NodePoint* NodePoint::GetAvailableSpot() const {
  if (Type != NodePointType::Endpoint) return nullptr;
  const auto is_free = [](const NodePoint& spot) { return !spot.claiming_entity_; };
  NodePoint* crouching = GetAdjacent(NodePointType::CoverCrouching, is_free);
  return crouching ? crouching : GetAdjacent(NodePointType::CoverStanding, is_free);
}

NodeLink::NodeLink(NodeLinkType type, NodePoint& source, NodePoint& destination,
                   Tags restriction_tags, bool is_reversible)
    : Type(type),
      Source(source),
      Destination(destination),
      Cost(Length(destination.Position - source.Position)),
      RestrictionTags(std::move(restriction_tags)),
      IsReversible(is_reversible) {}

// The flag changes before the event is sent, so that a listener that calls `IsAllowed` gets the
// new answer.
void NodeLink::SetEnabled(bool is_enabled) {
  if (is_enabled == is_enabled_) return;
  is_enabled_ = is_enabled;
  SendSimEvent(EventId::NodeLinkActivatedOrDeactivated, Source);
}

bool NodeLink::IsAllowed(const Entity& entity) const {
  if (!is_enabled_) return false;
  // A link without tags is open even to entities that have no `TagSimComponent`; with tags, such
  // entities are refused.
  if (RestrictionTags.empty()) return true;
  const auto* tags = entity.Get<TagSimComponent>();
  return tags && std::all_of(RestrictionTags.begin(), RestrictionTags.end(),
                             [&](const std::string& tag) { return tags->HasTag(tag); });
}

NodePoint& NodeNetwork::AddPoint(std::string id, NodePointType type, const Vector3& position,
                                 float facing) {
  return nodes_.emplace_back(*this, std::move(id), type, position, facing);
}

NodeLink& NodeNetwork::AddLink(NodeLinkType type, NodePoint& source, NodePoint& destination,
                               NodeLink::Tags restriction_tags, bool is_reversible) {
  NodeLink& link =
      links_.emplace_back(type, source, destination, std::move(restriction_tags), is_reversible);
  // Both ends must know the link: walks in reverse look only at `IncomingLinks`.
  source.OutgoingLinks.push_back(&link);
  destination.IncomingLinks.push_back(&link);
  return link;
}

// Records only whether there is a claim. The pointer may outlive its entity and must not be
// followed.
void NodePoint::AddState(StateHash& hash) const { hash.Add(Index, claiming_entity_ != nullptr); }

void NodeLink::AddState(StateHash& hash) const { hash.Add(Index, is_enabled_); }

}  // namespace Vantor
