#pragma once

#include "entities/nodes/node_movement_component.h"
#include "entities/system.h"
#include "game/event_observers.h"

namespace Vantor {

/// Makes entities walk along the networks of the map. New ones are sent to the nearest endpoint.
/// Entities need a movement, a node movement and a location component.
class NodeMovementSystem final : public SimSystem {
 public:
  NodeMovementSystem() : SimSystem(SystemId::NodeMovement) {}

  /// Sends an entity that can walk to the nearest endpoint, unless it has a place on the network.
  static void AttachToNetwork(Entity& entity);

  // Orders. One without a way to go is refused, and changes nothing.

  /// The entity also takes its weapon down, whether it can go or not. A retry of a refused order
  /// leaves the weapon alone.
  static bool OrderNodeMoveTo(Entity& entity, const NodeOrder& order, bool is_retry = false);
  static bool OrderSearchNodeMove(Entity& entity, const EndpointWish& wish);
  /// Sends the entity to another spot of the same endpoint, or with null to the endpoint itself.
  static void UpdatePathWithDifferentSpot(Entity& entity, NodePoint* spot);
  /// Walks what is left of the path, after `halt_time` milliseconds.
  static void MoveUsingLinkPath(Entity& entity, float halt_time);

 private:
  void OnSystemRegistered() override;
  void OnSystemUnregistered() override { events_.Clear(); }
  void OnSystemSimTime(uint32_t dt, Entity& entity) override;

  void OnLinkChanged(const NodePoint& source);

  EventObservers events_;
};

}  // namespace Vantor
