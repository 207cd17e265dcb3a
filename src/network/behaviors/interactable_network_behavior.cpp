#include "network/behaviors/interactable_network_behavior.h"

#include <utility>

#include "combat/player_orders.h"
#include "entities/zones/interactables.h"

namespace Vantor {

void InteractableNetworkBehavior::Update() {
  const auto* interactable = GetEntity().Get<InteractableSimComponent>();
  if (!interactable || !IsLocalPlayer() || !HasNewVersion(*interactable)) return;
  Call<&InteractableNetworkBehavior::CmdInteractable>();
}

void InteractableNetworkBehavior::FixedUpdate(float dt) {
  auto* interactable = GetEntity().Get<InteractableSimComponent>();
  if (!interactable || IsLocalPlayer()) return;
  if (IsServer() && !PlayerOrders::CanAct(GetEntity())) order_timer_ = 0;
  if (order_timer_ > 0 && PlayerOrders::CanApplyYet(GetEntity(), IsServer())) {
    order_timer_ -= dt;
    const EntityHandle handle(&GetEntity());
    const int version = interactable->GetVersion();
    interactable->StartInteraction();
    interactable = handle.Find<InteractableSimComponent>();
    if (!interactable) return;
    if (interactable->GetVersion() != version) order_timer_ = 0;
  }
  if (IsServer() && HasNewVersion(*interactable)) {
    Call<&InteractableNetworkBehavior::RpcInteractable>();
  }
}

}  // namespace Vantor
