/*
 * Turns orders to walk to a node into movement and handles the arrival. An order first sets a path
 * in the node component, whose waypoints then go to the movement component. When that component
 * reports that a destination is reached, the current node is updated and the node events are sent.
 * Observers may destroy the entity at several points, so handles are checked before it is used
 * again.
 */
#include "combat/motion/node_movement_system.h"

#include <algorithm>

#include "combat/weapons/weapon_sim_component.h"
#include "entities/movement/cover_user_component.h"
#include "entities/movement/location.h"
#include "entities/movement/movement_sim_component.h"
#include "entities/presence.h"
#include "network/replication/network_utils.h"

namespace Vantor {
namespace {

// The functions below use these three components without null checks, so this must be asked first.
bool CanWalk(const Entity& entity) {
  return entity.Has<LocationSimComponent>() && entity.Has<MovementSimComponent>() &&
         entity.Has<NodeMovementComponent>();
}

/// The time that an entity needs to stop and turn around, in milliseconds. Fast entities need
/// less time.
float GetHaltTime(const Entity& entity) {
  const float speed = entity.Get<MovementSimComponent>()->GetTotalSpeed();
  // A speed of 3 would give 1032.5 and is cut to 1000, a speed of 5 gives 721.5, and from about
  // 9.64 on there is no halt.
  return std::clamp(1499 - 155.5F * speed, 0.0F, 1000.0F);
}

void SetOut(Entity& entity, float halt_time) {
  const EntityHandle handle(&entity);
  NodeMovementSystem::MoveUsingLinkPath(entity, halt_time);
  // The directions are updated before the event is sent, so its observers see those of the new
  // path.
  if (auto* nodes = handle.Find<NodeMovementComponent>()) nodes->UpdateEnabledMovementDirections();
  if (handle) SendSimEvent(EventId::NodeMovementOrderIssued, entity);
}

void OnArrived(Entity& entity) {
  auto* nodes = entity.Get<NodeMovementComponent>();
  if (!nodes) return;
  const EntityHandle handle(&entity);
  const Presence presence(*nodes);
  nodes->UpdateCurrentNode();
  // Without a current link the entity has finished its path, not just one part of it. The event
  // for the endpoint comes before the general one.
  if (!nodes->GetCurrentLink()) {
    nodes->UpdateEnabledMovementDirections();
    if (handle) SendSimEvent(EventId::NodeEndpointReached, entity);
  }
  if (handle) SendSimEvent(EventId::NodeDestinationReached, entity);
  if (presence) nodes->RestoreRotation();
}

}  // namespace

bool NodeMovementSystem::OrderNodeMoveTo(Entity& entity, const NodeOrder& order, bool is_retry) {
  if (!CanWalk(entity)) return false;
  auto& nodes = *entity.Get<NodeMovementComponent>();
  // Must be read before `FindAndSetPath`, which may replace the current link.
  const bool is_turning_around = order.StartLink && nodes.GetCurrentLink();
  const bool is_accepted = nodes.FindAndSetPath(order);
  auto* weapon = entity.Get<WeaponSimComponent>();
  // The weapon is canceled even if the order was refused, but not again when the same order is
  // retried.
  if (weapon && !is_retry) weapon->CancelWeapon();
  if (is_accepted) SetOut(entity, is_turning_around ? GetHaltTime(entity) : 0);
  return is_accepted;
}

bool NodeMovementSystem::OrderSearchNodeMove(Entity& entity, const EndpointWish& wish) {
  const bool is_accepted =
      CanWalk(entity) && entity.Get<NodeMovementComponent>()->FindAndSetPath(wish);
  if (is_accepted) SetOut(entity, 0);
  return is_accepted;
}

void NodeMovementSystem::UpdatePathWithDifferentSpot(Entity& entity, NodePoint* spot) {
  if (!CanWalk(entity)) return;
  auto& nodes = *entity.Get<NodeMovementComponent>();
  const NodePoint* destination = nodes.GetNodeDestination();
  // A null spot is valid and means that the entity goes to the destination without using a spot.
  // Any other spot must belong to the destination.
  if (!destination || (spot && !destination->HasSpot(*spot))) return;
  if (spot == nodes.GetNodeDestinationSpot()) return;
  nodes.SetSpot(spot);
  // Passes on the rest of a running halt, so that choosing another spot doesn't cut it short.
  MoveUsingLinkPath(entity, entity.Get<MovementSimComponent>()->GetHaltTimer());
}

// The caller must have checked `CanWalk`. Without waypoints the current movement goes on
// unchanged.
void NodeMovementSystem::MoveUsingLinkPath(Entity& entity, float halt_time) {
  auto& nodes = *entity.Get<NodeMovementComponent>();
  auto& movement = *entity.Get<MovementSimComponent>();
  const auto waypoints = nodes.GetWaypoints();
  if (waypoints.empty()) return;
  const EntityHandle handle(&entity);
  movement.StartFollowingPath(entity.Get<LocationSimComponent>()->GetGroundPosition(), waypoints,
                              halt_time);
  // A character that already stands at the destination doesn't start to move, so the event for its
  // arrival must be sent here.
  if (handle && CanWalk(entity) && nodes.GetCurrentLink() && !movement.GetLeg().IsEnroute()) {
    SendSimEvent(EventId::MovementDestinationReached, entity);
  }
}

void NodeMovementSystem::AttachToNetwork(Entity& entity) {
  // Entities without a base speed never join the network.
  if (!CanWalk(entity) || entity.Get<MovementSimComponent>()->GetBaseSpeed() <= 0) return;
  auto& nodes = *entity.Get<NodeMovementComponent>();
  // Makes repeated calls harmless, which matters because the system calls this in each simulation
  // step.
  if (nodes.GetNodeNetwork()) return;
  nodes.SetNodeNetwork();
  nodes.MoveToAssignedEndpoint(true);
}

void NodeMovementSystem::OnSystemRegistered() {
  events_.OnSim(EventId::MovementDestinationReached, OnArrived);
  events_.OnSim(EventId::NodeLinkActivatedOrDeactivated,
                [this](const NodePoint& source) { OnLinkChanged(source); });
}

void NodeMovementSystem::OnSystemSimTime(uint32_t, Entity& entity) {
  const EntityHandle handle(&entity);
  if (NetworkUtils::IsAuthoritativeSim()) AttachToNetwork(entity);
  // Goes through the handle, since attaching the entity may have destroyed it.
  if (auto* cover = handle.Find<CoverUserComponent>()) cover->Update();
}

void NodeMovementSystem::OnLinkChanged(const NodePoint& source) {
  PeekEntities([&](Entity& entity) {
    auto* nodes = entity.Get<NodeMovementComponent>();
    // The possible directions depend on the links that leave the destination, so entities with
    // another destination aren't affected.
    if (nodes && nodes->GetNodeDestination() == &source) nodes->UpdateEnabledMovementDirections();
  });
}

}  // namespace Vantor
