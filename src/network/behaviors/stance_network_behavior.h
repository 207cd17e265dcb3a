#pragma once

#include <optional>

#include "network/behaviors/combat_orders.h"
#include "network/replication/declared_behavior.h"

namespace Vantor {

/// Carries the orders to a character's stance. They take effect together with those to its weapon,
/// of which `WeaponNetworkBehavior` takes care.
class StanceNetworkBehavior final : public DeclaredBehavior<StanceNetworkBehavior> {
 public:
  static constexpr auto GetCalls() {
    using Type = NetworkInvokeType;
    using Self = StanceNetworkBehavior;
    return std::tuple{
        NetworkCall<&Self::Cmd<CombatOrder::Idle>>{Type::Command, "TRANSITION_TO_IDLE_COMMAND"},
        NetworkCall<&Self::Rpc<CombatOrder::Idle>>{Type::ClientRpc, "TRANSITION_TO_IDLE_RPC"},
        NetworkCall<&Self::Cmd<CombatOrder::Deflect>>{Type::Command,
                                                      "TRANSITION_TO_DEFLECT_COMMAND"},
        NetworkCall<&Self::Rpc<CombatOrder::Deflect>>{Type::ClientRpc, "TRANSITION_TO_DEFLECT_RPC"},
        NetworkCall<&Self::Cmd<CombatOrder::Ready>>{Type::Command, "TRANSITION_TO_READY_COMMAND"},
        NetworkCall<&Self::Rpc<CombatOrder::Ready>>{Type::ClientRpc, "TRANSITION_TO_READY_RPC"}};
  }

  /// Seconds after which a stance is sent that no order has caused.
  static constexpr float REST_TIME = 0.5F;

  /// Sends to the server from the player's replica, else to all clients. Receivers only use the
  /// order; the `version` is just part of the message.
  void Tell(CombatOrder order, uint32_t version);
  /// An attack also raises the weapon at the receivers, if that is possible.
  void OnAttackTold() { last_told_.reset(), rest_timer_ = 0; }
  /// Called in each step: sends the stance if it differs from the last one sent, and lasts.
  void TellAtRest(float dt);
  /// Received orders, for weapon and stance.
  CombatOrders Orders;

 private:
  template <CombatOrder order>
  void Cmd(PackedUInt32) {
    Orders.Add(order);
  }
  /// The player's own copy has done it already.
  template <CombatOrder order>
  void Rpc(PackedUInt32) {
    if (IsRemote()) Orders.Add(order);
  }
  template <CombatOrder order>
  void TellOrder(uint32_t version);

  /// Nothing while it is uncertain what the others make of it.
  std::optional<CombatOrder> last_told_ = CombatOrder::Idle;
  float rest_timer_ = 0;
};

}  // namespace Vantor
