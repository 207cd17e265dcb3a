#pragma once

#include "entities/nodes/node_movement_component.h"
#include "entities/system.h"
#include "game/event_observers.h"

namespace Vantor {

/// Moves entities along the map's walking paths, which are networks of nodes and links. Entities
/// stop at endpoints: nodes that may have spots for taking cover. Entities must have a movement, a
/// node movement and a location component.
class NodeMovementSystem final : public SimSystem {
 public:
  NodeMovementSystem() : SimSystem(SystemId::NodeMovement) {}

  /// Sends an entity to the nearest endpoint of the map's walking paths, unless it is already on
  /// these paths or can't walk.
  static void AttachToNetwork(Entity& entity);

  // Movement orders. Those that return a `bool` return false if the order is refused, for instance
  // because there is no path. The entity then continues its present movement.

  /// Sends the entity along the map's walking paths to the endpoint that `order` describes. A new
  /// order cancels the entity's attack. Set `is_retry` to repeat an order that was refused: attacks
  /// that the entity has started since then aren't cancelled.
  static bool OrderNodeMoveTo(Entity& entity, const NodeOrder& order, bool is_retry = false);
  static bool OrderSearchNodeMove(Entity& entity, const EndpointWish& wish);
  /// Changes the spot at the end of the entity's path, for instance a spot behind cover. If `spot`
  /// is null, the entity goes to the path's last node itself.
  static void UpdatePathWithDifferentSpot(Entity& entity, NodePoint* spot);
  /// Makes the entity continue along the rest of its path after `halt_time` milliseconds.
  static void MoveUsingLinkPath(Entity& entity, float halt_time);

 private:
  void OnSystemRegistered() override;
  void OnSystemUnregistered() override { events_.Clear(); }
  void OnSystemSimTime(uint32_t dt, Entity& entity) override;

  void OnLinkChanged(const NodePoint& source);

  EventObservers events_;
};

}  // namespace Vantor
