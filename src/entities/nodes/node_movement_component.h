#pragma once

#include <bitset>
#include <optional>
#include <span>
#include <vector>

#include "entities/enable_disable_component.h"
#include "entities/nodes/node_network.h"
#include "entities/nodes/node_search.h"

namespace Vantor {

/// An order to walk along links to the next endpoint.
struct NodeOrder {
  /// The links to follow; with `Ai` the cheapest way to `TargetNode`.
  NodeLinkType Direction = NodeLinkType::None;
  /// Along incoming links, from their destinations to their sources.
  bool IsReversed = false;
  /// The first link, or the point that it leaves. With `Ai` only the point counts.
  NodeLink* StartLink = nullptr;
  NodePoint* StartNode = nullptr;
  NodePoint* TargetNode = nullptr;
  /// The cover to take there; null for the best that is free.
  NodePoint* TargetSpot = nullptr;
};

/// Where an entity is on the map's network: at an endpoint, or on a path of links to the next one.
/// There it holds a spot of cover, if one is free.
class NodeMovementComponent final
    : public EnableDisableComponent<NodeMovementComponent, EventId::NodeMovementEnabledOrDisabled> {
 public:
  // Assignments. They work while the component is disabled, but not before the network is
  // available.

  /// To the endpoint that is nearest to the entity.
  void SetNodeNetwork();
  /// Points that are no endpoints are refused.
  void AssignTargetNode(NodePoint* endpoint);
  /// Sends the entity there, straight. With `should_restore_rotation` it will then turn to where it
  /// faces now.
  void MoveToAssignedEndpoint(bool should_restore_rotation);

  // Orders. They only choose the path and the spot; `NodeMovementSystem` makes the entity walk. A
  // refused one changes nothing.

  [[nodiscard]] bool FindAndSetPath(const NodeOrder& order);
  /// To an endpoint with free cover, see `NodeSearch`.
  [[nodiscard]] bool FindAndSetPath(const EndpointWish& wish);
  /// Whether the links that a peer's order names lead to the end of a walk.
  bool HasWay(const NodeOrder& order) { return FollowLinks(order, /*tells_faults=*/false); }

  /// Null until the entity has got a destination.
  const NodeNetwork* GetNodeNetwork() const;
  /// The point to which the entity walks or at which it stands.
  NodePoint* GetNodeDestination() const { return node_destination_; }
  /// The cover that the entity holds there, or null.
  NodePoint* GetNodeDestinationSpot() const { return node_destination_spot_; }
  /// Gives the old spot up. Null for none.
  void SetSpot(NodePoint* spot);

  const std::vector<NodeLink*>& GetLinkPath() const { return link_path_; }
  /// Beyond the path while the entity stands.
  size_t GetLinkIndex() const { return link_index_; }
  /// The link on which the entity walks, or null.
  NodeLink* GetCurrentLink() const;
  /// Where that link begins, or where the entity stands.
  NodePoint* GetCurrentNode() const;

  /// The places on the way from the current link to the end, the last one first. From the point
  /// before the endpoint the way leads straight to the spot. Good until the next call.
  std::span<const Vector3> GetWaypoints();

  /// The last one that was accepted.
  const NodeOrder& GetOrder() const { return order_; }
  /// Grows with every accepted order.
  int GetVersion() const { return version_; }

  /// Whether a player may order the entity this way now: out of the point where it stands, or back
  /// on the link where it walks.
  bool IsDirectionAvailable(NodeLinkType direction) const {
    return available_directions_.test(static_cast<size_t>(direction));
  }

  /// Whether the link is open, and the entity has the tags that it asks for.
  bool DoesEntitySatisfyLinkRestrictions(const NodeLink& link) const {
    return link.IsAllowed(*GetAttachedEntity());
  }

  /// On the way to cover: whether the entity will have its left side to it. Nothing for one that
  /// stands or has no cover.
  std::optional<bool> CheckFacingDirection() const;

  /// Takes over the walk of a partner, and the spot that it holds.
  void SyncWith(NodeMovementComponent& other);

  // For `NodeMovementSystem`.

  /// The entity has reached the end of the current link.
  void UpdateCurrentNode() { link_index_++; }
  void UpdateEnabledMovementDirections();
  /// Executes a pending `MoveToAssignedEndpoint`.
  void RestoreRotation();

 private:
  void AddState(StateHash& hash) const override;
  void OnDetached(Entity& entity) override;

  /// The spot, or the destination itself; null without any.
  const NodePoint* GetGoal() const {
    return node_destination_spot_ ? node_destination_spot_ : node_destination_;
  }
  /// Where the links lead that the order names, which are then in `next_path_`. Null, with the
  /// reason in the log if it `tells_faults`, if they do not lead to the end of a walk.
  NodePoint* FollowLinks(const NodeOrder& order, bool tells_faults = true);
  /// The same for the result of a search. Null if that is.
  NodePoint* FollowSearch(const NodeSearchState* state);
  /// Puts `next_path_` into effect; false if there is no destination.
  bool Accept(const NodeOrder& order, NodePoint* destination);
  void Assign(NodePoint& endpoint);
  void GetAndSetAvailableSpot();

  NodePoint* node_destination_ = nullptr;
  NodePoint* node_destination_spot_ = nullptr;
  std::vector<NodeLink*> link_path_;
  std::vector<NodeLink*> next_path_;
  size_t link_index_ = 0;
  std::vector<Vector3> waypoints_;
  NodeOrder order_;
  int version_ = 0;
  std::bitset<EnumTable<NodeLinkType>::GetNames().size()> available_directions_;
  std::optional<Vector3> facing_to_restore_;
  /// No endpoint was found, and that is in the log.
  bool is_lost_ = false;
};

}  // namespace Vantor
