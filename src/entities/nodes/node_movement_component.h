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
  /// The type of the links to follow; with `Ai` the cheapest path to `TargetNode`.
  NodeLinkType Direction = NodeLinkType::None;
  /// Whether to follow incoming links, from their destinations to their sources.
  bool IsReversed = false;
  /// The first link; null for the first suitable one at `StartNode`. Not used with `Ai`.
  NodeLink* StartLink = nullptr;
  NodePoint* StartNode = nullptr;
  NodePoint* TargetNode = nullptr;
  /// The cover to take at the destination; null for the best that is free.
  NodePoint* TargetSpot = nullptr;
};

/// Where an entity is on the map's network: at an endpoint, or on a path of links to the next one.
/// The entity claims a cover spot at the endpoint, if one is free.
class NodeMovementComponent final
    : public EnableDisableComponent<NodeMovementComponent, EventId::NodeMovementEnabledOrDisabled> {
 public:
  // Assignments. They work while the component is disabled, but not before the network is
  // available.

  /// Assigns the endpoint that is nearest to the entity.
  void SetNodeNetwork();
  /// Ignores points that aren't endpoints, with an error in the log.
  void AssignTargetNode(NodePoint* endpoint);
  /// Moves the entity straight to its claimed spot, or else to the assigned endpoint. With
  /// `should_restore_rotation` it then turns back to where it faces now.
  void MoveToAssignedEndpoint(bool should_restore_rotation);

  // Orders. They only choose the path and the spot; `NodeMovementSystem` makes the entity walk. A
  // refused order changes nothing.

  [[nodiscard]] bool FindAndSetPath(const NodeOrder& order);
  /// Chooses an endpoint where the entity can take cover, see `NodeSearch`.
  [[nodiscard]] bool FindAndSetPath(const EndpointWish& wish);
  /// Whether the links of a peer's order lead to a valid destination, and include `via` if that
  /// isn't null.
  bool HasWay(const NodeOrder& order, const NodeLink* via = nullptr);

  /// Null until the entity has a destination.
  const NodeNetwork* GetNodeNetwork() const;
  /// The point to which the entity walks or at which it stands.
  NodePoint* GetNodeDestination() const { return node_destination_; }
  /// The cover that the entity has claimed at its destination, or null.
  NodePoint* GetNodeDestinationSpot() const { return node_destination_spot_; }
  /// The cover that the entity can take at a point: the one that it has claimed, if that is there,
  /// or else the best free one. Null if there is none.
  NodePoint* FindSpotAt(const NodePoint& point) const;
  /// Claims a spot for the entity, and releases the old one. Null for none.
  void SetSpot(NodePoint* spot);

  const std::vector<NodeLink*>& GetLinkPath() const { return link_path_; }
  /// The index of the current link in `GetLinkPath`; past its end once the entity has arrived.
  size_t GetLinkIndex() const { return link_index_; }
  /// The link on which the entity walks, or null.
  NodeLink* GetCurrentLink() const;
  /// The point where the current link begins, or where the entity stands.
  NodePoint* GetCurrentNode() const;

  /// The positions on the path from the current link to the end, the last one first. If the entity
  /// has claimed a spot, the path ends there, not at the endpoint. Valid until the next call.
  std::span<const Vector3> GetWaypoints();

  /// The last accepted order; reset when an endpoint is assigned.
  const NodeOrder& GetOrder() const { return order_; }
  /// Grows with every accepted order.
  int GetVersion() const { return version_; }

  /// Whether there was a way in this direction at the last `UpdateEnabledMovementDirections`: from
  /// the point where the entity stands or, while it walks, back along its link.
  bool IsDirectionAvailable(NodeLinkType direction) const {
    return available_directions_.test(static_cast<size_t>(direction));
  }

  /// Whether the link is enabled, and the entity has the tags that it requires.
  bool DoesEntitySatisfyLinkRestrictions(const NodeLink& link) const {
    return link.IsAllowed(*GetAttachedEntity());
  }

  /// Whether an entity on its way to cover would crouch there facing left of the spot's `Normal`,
  /// not right. Empty if the entity isn't moving or has claimed no spot.
  std::optional<bool> CheckFacingDirection() const;

  /// Takes over the path and the claimed spot of the hero that this one replaces.
  void SyncWith(NodeMovementComponent& other);

  // For `NodeMovementSystem`.

  /// Called when the entity has reached a waypoint.
  void UpdateCurrentNode() { link_index_++; }
  void UpdateEnabledMovementDirections();
  /// Turns the entity back to where it faced before `MoveToAssignedEndpoint`, if that was
  /// requested.
  void RestoreRotation();

 private:
  void AddState(StateHash& hash) const override;
  void OnDetached(Entity& entity) override;

  /// The claimed spot, or else the destination; null if there is neither.
  const NodePoint* GetGoal() const {
    return node_destination_spot_ ? node_destination_spot_ : node_destination_;
  }
  /// Writes the links of the order to `next_path_`, and returns the point to which they lead. Null
  /// if that is no valid destination; the reason is logged if `logs_errors`.
  NodePoint* FollowLinks(const NodeOrder& order, bool logs_errors = true);
  /// Writes a search's links to `next_path_`, and returns the destination. Null if `state` is null.
  NodePoint* FollowSearch(const NodeSearchState* state);
  /// Puts `next_path_` into effect; false if there is no destination.
  bool Accept(const NodeOrder& order, NodePoint* destination);
  void Assign(NodePoint& endpoint);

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
  /// Whether a missing endpoint has already been logged.
  bool is_lost_ = false;
};

}  // namespace Vantor
