/*
 * Compares in each fixed step whether the character is incapacitated with the state last
 * replicated. The server captures the path when the two differ. A client keeps a received state
 * pending until its own simulation agrees, then puts the character onto that path.
 */
#include "network/behaviors/disable_network_behavior.h"

#include "combat/entity_utils.h"
#include "entities/movement/movement_sim_component.h"
#include "entities/nodes/node_movement_component.h"
#include "entities/nodes/node_utils.h"

namespace Vantor {

static const NodePoint* GetEndpoint(const Entity& entity) {
  const auto* nodes = entity.Get<NodeMovementComponent>();
  return nodes ? nodes->GetNodeDestination() : nullptr;
}

void DisableNetworkBehavior::FixedUpdate(float) {
  auto* movement = GetEntity().Get<MovementSimComponent>();
  if (!movement) return;
  const bool is_incapacitated = EntityUtils::IsIncapacitated<MovementSimComponent>(GetEntity());
  if (IsServer()) {
    // Both the beginning and the end of a stun are captured. `state_` starts out as incapacitated,
    // so a character that isn't stunned is also captured in its first step.
    if (is_incapacitated != state_.IsMovementIncapacitated) Capture(is_incapacitated);
    return;
  }
  is_pending_ |= TakeReceived(MOVEMENT_DISABLE_DIRTY_BIT);
  // The received position is applied once the stun has also begun on this client.
  if (!is_pending_ || is_incapacitated != state_.IsMovementIncapacitated) return;
  is_pending_ = false;
  // The path is applied only if the character heads for the same node here as on the server.
  // Otherwise the state is dropped, as it is when a stun ends.
  if (is_incapacitated &&
      NodeUtils::GetCorrespondingNodeInfo(state_.TargetEndpointIndex) == GetEndpoint(GetEntity())) {
    movement->SyncWith(state_.Start, state_.Destination, state_.Destinations,
                       state_.PercentComplete);
  }
}

void DisableNetworkBehavior::Capture(bool is_incapacitated) {
  const auto& movement = *GetEntity().Get<MovementSimComponent>();
  state_ = {is_incapacitated,
            movement.GetLeg().GetStart(),
            movement.GetLeg().GetDestination(),
            movement.GetDestinations(),
            movement.GetLeg().GetPercentComplete(),
            NodeUtils::GetIndexFor(GetEndpoint(GetEntity()))};
  SetDirtyBit(MOVEMENT_DISABLE_DIRTY_BIT);
}

}  // namespace Vantor
