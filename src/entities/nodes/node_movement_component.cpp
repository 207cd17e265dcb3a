/*
 * Turns orders into paths of links and keeps track of how far an entity has come on them.
 * `FollowLinks` or `FollowSearch` first builds a path in `next_path_`, and `Accept` swaps it into
 * `link_path_` only if it leads to a destination, so a refused order leaves the current walk
 * intact. `link_index_` divides that path into finished and remaining links; once it is past the
 * end, the entity counts as standing at `node_destination_`. The destination and the claimed spot
 * are set together, since `GetGoal` prefers the spot.
 */
#include "entities/nodes/node_movement_component.h"

#include <algorithm>

#include "core/logging/debug.h"
#include "core/utils/math_utils.h"
#include "entities/entity.h"
#include "entities/movement/location.h"
#include "entities/movement/movement_sim_component.h"
#include "entities/movement/rotation_components.h"
#include "entities/nodes/node_network_manager.h"
#include "entities/state_hash.h"
#include "platform/math/quaternion.h"

namespace Vantor {
namespace {

/// In degrees. An entity whose path is this close to the spot's `Normal` faces right in cover.
constexpr float kForwardDirectionThresholdAngle = 30;

/// Null while the map has no available network.
NodeNetworkManager* GetAvailableNetworks() {
  NodeNetworkManager* manager = NodeNetworkManager::GetCurrent();
  return manager && manager->IsNodeNetworkAvailable() ? manager : nullptr;
}

// `Ai` has no opposite and gives `None`, and so does `None` itself. Applying this twice therefore
// restores only the four real directions.
NodeLinkType GetOppositeDirection(NodeLinkType direction) {
  switch (direction) {
    case NodeLinkType::Forward:
      return NodeLinkType::Back;
    case NodeLinkType::Back:
      return NodeLinkType::Forward;
    case NodeLinkType::Left:
      return NodeLinkType::Right;
    case NodeLinkType::Right:
      return NodeLinkType::Left;
    default:
      return NodeLinkType::None;
  }
}

}  // namespace

void NodeMovementComponent::SetNodeNetwork() {
  const NodeNetworkManager* manager = GetAvailableNetworks();
  const auto* location = GetAttachedEntity()->Get<LocationSimComponent>();
  if (!manager || !location) return;
  if (NodePoint* endpoint = manager->GetNearestEndpoint(location->GetGroundPosition())) {
    Assign(*endpoint);
  } else if (!is_lost_) {
    Debug::LogError("Error: Cannot find a node network");
  }
}

void NodeMovementComponent::AssignTargetNode(NodePoint* endpoint) {
  if (!GetAvailableNetworks()) return;
  if (endpoint && endpoint->Type == NodePointType::Endpoint) {
    Assign(*endpoint);
  } else {
    Debug::LogErrorFormat("Assigning non-endpoint to entity: {0}! Ignoring.",
                          endpoint ? endpoint->Id : "");
  }
}

// With an empty path, `GetCurrentNode` gives the endpoint at once, even if the entity still has to
// get there. `version_` stays as it is, because an assignment is no order.
void NodeMovementComponent::Assign(NodePoint& endpoint) {
  node_destination_ = &endpoint;
  link_path_.clear();
  link_index_ = 0;
  order_ = {};
  SetSpot(FindSpotAt(endpoint));
}

void NodeMovementComponent::MoveToAssignedEndpoint(bool should_restore_rotation) {
  const Entity& entity = *GetAttachedEntity();
  auto* movement = entity.Get<MovementSimComponent>();
  const auto* location = entity.Get<LocationSimComponent>();
  if (!movement || !location || !GetAvailableNetworks()) return;
  const NodePoint* goal = GetGoal();
  if (!goal) {
    if (!is_lost_) Debug::LogError("Invalid node assignment and trying to move to it");
    is_lost_ = true;
    return;
  }
  // The leg has to start before the check below, which asks that leg whether there is any way to
  // go.
  movement->StartMovingTo(location->GetGroundPosition(), goal->Position);
  const auto* rotation = entity.Get<RotationSimComponent>();
  // An entity that already stands at the goal sends no arrival event to wait for.
  if (should_restore_rotation && rotation && !facing_to_restore_ &&
      movement->GetLeg().IsEnroute()) {
    // A facing that still waits to be restored is kept. After a second call in mid-walk, the
    // entity thus turns back to where it faced before the first one, not to its walking direction.
    facing_to_restore_ = rotation->GetCurrentFacingDir();
  }
  UpdateEnabledMovementDirections();
}

void NodeMovementComponent::RestoreRotation() {
  auto* rotation = GetAttachedEntity()->Get<RotationSimComponent>();
  if (facing_to_restore_ && rotation) rotation->SetDestinationFacing(*facing_to_restore_);
  // Dropped even if there was nothing to turn, so that each request has an effect once at most and
  // the next move can store a new facing.
  facing_to_restore_.reset();
}

bool NodeMovementComponent::FindAndSetPath(const NodeOrder& order) {
  if (!IsEnabled()) return false;
  if (order.Direction != NodeLinkType::Ai) return Accept(order, FollowLinks(order));
  NodeNetworkManager* manager = NodeNetworkManager::GetCurrent();
  if (!manager || !order.StartNode || !order.TargetNode) return false;
  return Accept(order, FollowSearch(manager->GetSearch().SelectMatchingEndpoint(
                           *GetAttachedEntity(), *order.StartNode, *order.TargetNode)));
}

bool NodeMovementComponent::FindAndSetPath(const EndpointWish& wish) {
  NodeNetworkManager* manager = NodeNetworkManager::GetCurrent();
  // During a walk this is the point where the current link begins, not the destination ahead, so
  // the new path starts there.
  NodePoint* start = GetCurrentNode();
  if (!IsEnabled() || !manager || !start) return false;
  NodePoint* destination = FollowSearch(
      manager->GetSearch().SelectBestNeighboringEndpoint(*GetAttachedEntity(), *start, wish));
  // The order is made up afterwards from the search's result, so that `GetOrder` names the chosen
  // endpoint. It names no spot, which leaves that choice to `FindSpotAt`.
  return Accept({.Direction = NodeLinkType::Ai, .StartNode = start, .TargetNode = destination},
                destination);
}

bool NodeMovementComponent::HasWay(const NodeOrder& order, const NodeLink* via) {
  // `FollowLinks` has to come first, as it fills the `next_path_` that is searched for `via`. The
  // path in effect isn't touched.
  return FollowLinks(order, /*logs_errors=*/false) &&
         (!via || std::ranges::find(next_path_, via) != next_path_.end());
}

// Walks from link to link until a point that isn't `PassThrough`. If A leads to the pass-through P
// and P to the endpoint B, all by `Forward` links, an order `Forward` from A gives the path A-P,
// P-B and returns B.
NodePoint* NodeMovementComponent::FollowLinks(const NodeOrder& order, bool logs_errors) {
  const bool is_available = GetAvailableNetworks() != nullptr;
  if (!order.StartLink && !order.StartNode) {
    if (!logs_errors) return nullptr;
    Debug::LogErrorFormat("Missing critical node movement parameters - direction: {0} nodeInit:{1}",
                          order.Direction, is_available);
    return nullptr;
  }
  // Holds the reason for the log. It stays like this if there is no first link, and changes as
  // soon as one is followed.
  const char* fault = "No valid start link assignment for node movement";
  const auto is_allowed = [this](const NodeLink& link) {
    return DoesEntitySatisfyLinkRestrictions(link);
  };
  NodeLink* link = order.StartLink
                       ? order.StartLink
                       : order.StartNode->GetLink(order.Direction, order.IsReversed, is_allowed);
  next_path_.clear();
  // Following a link for the second time would lead in circles forever.
  while (link && std::find(next_path_.begin(), next_path_.end(), link) == next_path_.end()) {
    fault = "Connection is incomplete";
    next_path_.push_back(link);
    NodePoint& next = link->GetEnd(order.IsReversed);
    if (next.Type != NodePointType::PassThrough) {
      // A path that ends where it began, such as A-P-A, leads nowhere and counts as a failure.
      if (&next == &next_path_.front()->GetStart(order.IsReversed)) break;
      return &next;
    }
    link = next.GetLink(order.Direction, order.IsReversed, is_allowed);
  }
  if (!logs_errors) return nullptr;
  Debug::LogErrorFormat("{0} - direction: {1} startNode: {2} nodeInit:{3}", fault, order.Direction,
                        order.StartNode ? order.StartNode->Id : "null", is_available);
  return nullptr;
}

// The search's steps are chained from the destination back to the start, whose step has no
// `LinkTaken`. For a path A-B-C this collects B-C, then A-B, hence the reversal. If `state` is the
// start itself, the path is empty and the entity has already arrived.
NodePoint* NodeMovementComponent::FollowSearch(const NodeSearchState* state) {
  if (!state) return nullptr;
  next_path_.clear();
  for (const NodeSearchState* step = state; step->LinkTaken; step = step->Previous) {
    next_path_.push_back(step->LinkTaken);
  }
  std::reverse(next_path_.begin(), next_path_.end());
  return state->CurrentNode;
}

bool NodeMovementComponent::Accept(const NodeOrder& order, NodePoint* destination) {
  if (!destination) return false;
  node_destination_ = destination;
  // The old path ends up in `next_path_`, where the next one overwrites it.
  link_path_.swap(next_path_);
  link_index_ = 0;
  order_ = order;
  version_++;
  // A peer's order may name any point of the map.
  if (order.TargetSpot && destination->HasSpot(*order.TargetSpot)) {
    SetSpot(order.TargetSpot);
  } else {
    SetSpot(FindSpotAt(*destination));
  }
  return true;
}

void NodeMovementComponent::SetSpot(NodePoint* spot) {
  // Releasing comes before claiming, so that passing the spot that the entity already has leaves
  // it claimed. The other way round, it would end up free for others.
  if (node_destination_spot_) node_destination_spot_->SetClaim(nullptr);
  if (spot) spot->SetClaim(GetAttachedEntity());
  node_destination_spot_ = spot;
}

NodePoint* NodeMovementComponent::FindSpotAt(const NodePoint& point) const {
  // The entity's own claim makes the spot look taken to `GetAvailableSpot`. Without this check, a
  // new order to the same endpoint would send the entity to another spot, or to none.
  const bool has_claim = node_destination_spot_ && point.Type == NodePointType::Endpoint &&
                         point.HasSpot(*node_destination_spot_);
  return has_claim ? node_destination_spot_ : point.GetAvailableSpot();
}

const NodeNetwork* NodeMovementComponent::GetNodeNetwork() const {
  return node_destination_ ? &node_destination_->Network : nullptr;
}

NodeLink* NodeMovementComponent::GetCurrentLink() const {
  return link_index_ < link_path_.size() ? link_path_[link_index_] : nullptr;
}

NodePoint* NodeMovementComponent::GetCurrentNode() const {
  const NodeLink* link = GetCurrentLink();
  return link ? &link->GetStart(order_.IsReversed) : node_destination_;
}

std::span<const Vector3> NodeMovementComponent::GetWaypoints() {
  waypoints_.clear();
  if (const NodePoint* goal = GetGoal()) waypoints_.push_back(goal->Position);
  // Starts one link before the last, because the goal already stands for the last link's end. With
  // three links and index 0 the result is the goal, the end of link 1, the end of link 0; with
  // index 2 it is the goal alone. Adding 1 to the index, rather than subtracting from the size,
  // keeps the unsigned arithmetic from wrapping on an empty path.
  for (size_t i = link_path_.size(); i > link_index_ + 1; i--) {
    waypoints_.push_back(link_path_[i - 2]->GetEnd(order_.IsReversed).Position);
  }
  return waypoints_;
}

void NodeMovementComponent::UpdateEnabledMovementDirections() {
  available_directions_.reset();
  const auto add = [this](NodeLinkType direction) {
    available_directions_.set(static_cast<size_t>(direction));
  };
  if (const NodeLink* link = GetCurrentLink()) {
    NodeLinkType back = GetOppositeDirection(order_.Direction);
    // An order `Forward` can be undone by `Back`. If it already runs in reverse, the entity walks
    // against its `Forward` links, and `Forward` is what turns it around. `Ai` yields `None`, so
    // nothing is added.
    if (order_.IsReversed) back = GetOppositeDirection(back);
    if (link->IsReversible && back != NodeLinkType::None) add(back);
  } else if (node_destination_) {
    for (const NodeLink* way : node_destination_->OutgoingLinks) {
      if (DoesEntitySatisfyLinkRestrictions(*way)) add(way->Type);
    }
  }
  SendEvent(EventId::MovementDirectionsUpdated);
}

std::optional<bool> NodeMovementComponent::CheckFacingDirection() const {
  const auto* movement = GetAttachedEntity()->Get<MovementSimComponent>();
  if (!node_destination_spot_ || !movement || !movement->IsMoving()) return std::nullopt;
  const Vector3 way = MathUtils::Flatten(movement->GetLeg().GetDirection());
  const Vector3& normal = node_destination_spot_->Normal;
  // For a `Normal` of (0, 0, 1), a way of (-1, 0, 0) is 90 degrees off and has a cross product
  // with Y = -1, which means left. A way of (1, 0, 0) gives Y = 1, which means right.
  return AngleBetween(way, normal) > kForwardDirectionThresholdAngle && Cross(normal, way).Y < 0;
}

void NodeMovementComponent::SyncWith(NodeMovementComponent& other) {
  // Releases this entity's own spot while its pointer is still known; the next assignment
  // overwrites it.
  SetSpot(nullptr);
  // The spot still counts as claimed by the other entity, until this one releases it.
  node_destination_spot_ = std::exchange(other.node_destination_spot_, nullptr);
  node_destination_ = other.node_destination_;
  link_path_ = other.link_path_;
  link_index_ = other.link_index_;
  order_ = other.order_;
  available_directions_ = other.available_directions_;
}

void NodeMovementComponent::OnDetached(Entity& entity) {
  EnableDisableComponent::OnDetached(entity);
  // Otherwise the spot would stay claimed, and `GetAvailableSpot` would never offer it to others.
  SetSpot(nullptr);
  node_destination_ = nullptr;
  link_path_.clear();
  link_index_ = 0;
  order_ = {};
  version_ = 0;
  available_directions_.reset();
  facing_to_restore_.reset();
  is_lost_ = false;
}

// `next_path_` and `waypoints_` are left out because they are refilled before use, and `HasWay`
// may change the former without any order. `is_lost_` only affects logging.
void NodeMovementComponent::AddState(StateHash& hash) const {
  EnableDisableComponent::AddState(hash);
  hash.Add(node_destination_, node_destination_spot_, link_path_, link_index_, version_,
           available_directions_.to_ulong(), facing_to_restore_);
  hash.Add(order_.Direction, order_.IsReversed, order_.StartLink, order_.StartNode,
           order_.TargetNode, order_.TargetSpot);
}

}  // namespace Vantor
