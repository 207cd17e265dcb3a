#pragma once

#include <cstdint>
#include <deque>
#include <set>
#include <string>
#include <vector>

#include "content/schema/mission_words.h"
#include "core/vantor.h"
#include "platform/math/vector.h"
#include "platform/scenes/object.h"

namespace Pellix {
class Entity;
class StateHash;
}

namespace Vantor {

class NodeLink;
class NodeNetwork;

/// A point of a map's network. Peers refer to it by its index.
class NodePoint final : public Object {
 public:
  NodePoint(const NodeNetwork& network, std::string id, NodePointType type, const Vector3& position,
            float facing);

  const NodeNetwork& Network;
  /// Unique within the map.
  const std::string Id;
  const NodePointType Type;
  const Vector3 Position;
  /// Degrees about the vertical; 0 looks forward, 90 to the right.
  const float Facing;
  /// The direction of `Facing`.
  const Vector3 Normal;

  /// The point's index among all points of the map, once its network is part of the map.
  uint32_t Index = 0;
  // In the order of the map's data.
  std::vector<NodeLink*> OutgoingLinks;
  std::vector<NodeLink*> IncomingLinks;

  /// The first link of the type for which `condition` holds, or null. A walk in reverse leaves the
  /// point by its incoming links.
  template <class Condition>
  NodeLink* GetLink(NodeLinkType type, bool is_reversed, Condition&& condition) const;
  template <class Condition>
  NodeLink* GetOutgoingLink(NodeLinkType type, Condition&& condition) const {
    return GetLink(type, false, condition);
  }
  /// The first point of the type to which any link leads and for which `condition` holds, or null.
  template <class Condition>
  NodePoint* GetAdjacent(NodePointType type, Condition&& condition) const;

  // Only spots, where entities take cover, can be claimed, each by one entity at a time.

  bool IsSpot() const {
    return Type == NodePointType::CoverCrouching || Type == NodePointType::CoverStanding;
  }
  /// Only for comparisons: after a swap of heroes, the spot is still claimed by the replaced hero,
  /// who may have been destroyed.
  const Entity* GetClaimingEntity() const { return claiming_entity_; }
  /// Replaces an earlier claim. Null releases the spot.
  void SetClaim(const Entity* entity) {
    if (IsSpot()) claiming_entity_ = entity;
  }
  /// Whether a link leads from here to `spot`.
  bool HasSpot(const NodePoint& spot) const;
  /// The best free cover at this endpoint, or null.
  NodePoint* GetAvailableSpot() const;

  void AddState(StateHash& hash) const;

 private:
  const Entity* claiming_entity_ = nullptr;
};

/// A path from one point to another, which may also be walked in reverse.
class NodeLink {
 public:
  using Tags = std::set<std::string, std::less<>>;

  NodeLink(NodeLinkType type, NodePoint& source, NodePoint& destination, Tags restriction_tags,
           bool is_reversible);

  const NodeLinkType Type;
  NodePoint& Source;
  NodePoint& Destination;
  /// The distance between the link's ends.
  const float Cost;
  /// Only entities with all of these tags may set out on the link.
  const Tags RestrictionTags;
  /// Whether a walker may turn around on this link.
  const bool IsReversible;
  /// The link's index among all links of the map, once its network is part of the map.
  uint32_t Index = 0;

  // The ends in the order in which a walker reaches them.

  NodePoint& GetStart(bool is_reversed) const { return is_reversed ? Destination : Source; }
  NodePoint& GetEnd(bool is_reversed) const { return is_reversed ? Source : Destination; }

  bool IsEnabled() const { return is_enabled_; }
  /// Sends an event in the current simulation if the state changes.
  void SetEnabled(bool is_enabled);
  bool HasSameTags(const Tags& tags) const { return tags == RestrictionTags; }
  /// Whether the entity may set out on this link now.
  bool IsAllowed(const Entity& entity) const;

  void AddState(StateHash& hash) const;

 private:
  bool is_enabled_ = true;
};

/// Points and the links between them. Their addresses never change.
class NodeNetwork {
 public:
  explicit NodeNetwork(std::string id) : Id(std::move(id)) {}
  NodeNetwork(const NodeNetwork&) = delete;
  NodeNetwork& operator=(const NodeNetwork&) = delete;

  const std::string Id;

  // To be called before the network becomes part of a map.

  NodePoint& AddPoint(std::string id, NodePointType type, const Vector3& position,
                      float facing = 0);
  NodeLink& AddLink(NodeLinkType type, NodePoint& source, NodePoint& destination,
                    NodeLink::Tags restriction_tags = {}, bool is_reversible = true);

  std::deque<NodePoint>& GetNodes() { return nodes_; }
  std::deque<NodeLink>& GetLinks() { return links_; }

 private:
  std::deque<NodePoint> nodes_;
  std::deque<NodeLink> links_;
};

template <class Condition>
NodeLink* NodePoint::GetLink(NodeLinkType type, bool is_reversed, Condition&& condition) const {
  for (NodeLink* link : is_reversed ? IncomingLinks : OutgoingLinks) {
    if (link->Type == type && condition(*link)) return link;
  }
  return nullptr;
}

template <class Condition>
NodePoint* NodePoint::GetAdjacent(NodePointType type, Condition&& condition) const {
  for (const NodeLink* link : OutgoingLinks) {
    if (link->Destination.Type == type && condition(link->Destination)) return &link->Destination;
  }
  return nullptr;
}

}  // namespace Vantor
