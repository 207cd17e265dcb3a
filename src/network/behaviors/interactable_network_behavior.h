#pragma once

#include "network/replication/declared_behavior.h"

namespace Vantor {

/// Replicates a character's interactions with objects of the map.
class InteractableNetworkBehavior final : public DeclaredBehavior<InteractableNetworkBehavior> {
 public:
  /// The maximum number of seconds that a received order waits until the character has reached the
  /// object. Then the order is dropped.
  static constexpr float ORDER_LIFETIME = 2;

  static constexpr auto GetCalls() {
    using Self = InteractableNetworkBehavior;
    return std::tuple{
        NetworkCall<&Self::CmdInteractable>{NetworkInvokeType::Command, "INTERACTABLE_COMMAND"},
        NetworkCall<&Self::RpcInteractable>{NetworkInvokeType::ClientRpc, "INTERACTABLE_RPC"}};
  }

  void Update() override;
  void FixedUpdate(float dt) override;

 private:
  void CmdInteractable() { order_timer_ = ORDER_LIFETIME; }
  void RpcInteractable() {
    if (IsRemote()) order_timer_ = ORDER_LIFETIME;
  }

  float order_timer_ = 0;
};

}  // namespace Vantor
