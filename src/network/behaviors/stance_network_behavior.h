#pragma once

#include <optional>

#include "network/behaviors/combat_orders.h"
#include "network/replication/declared_behavior.h"

namespace Vantor {

/// Replicates orders that change a character's stance, for instance the order to raise the weapon.
/// `WeaponNetworkBehavior` carries them out, together with the orders for the character's weapon.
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

  /// If the stance has changed without an order, it is sent after this many seconds.
  static constexpr float REST_TIME = 0.5F;

  /// Sends an order for the stance: from the player's device to the server, and from the server to
  /// all clients. `version` is part of the message, but receivers ignore it.
  void Send(CombatOrder order, uint32_t version);
  /// Call this when an attack is sent. The attack may change the stance on the receivers, so
  /// `SendAtRest` will send the stance again.
  void OnAttackSent() { last_sent_.reset(), rest_timer_ = 0; }
  /// Sends the stance if it has differed from the last sent stance for more than `REST_TIME`
  /// seconds. `dt` is in seconds.
  void SendAtRest(float dt);
  /// The received orders for the character's weapon and stance.
  CombatOrders Orders;

 private:
  template <CombatOrder order>
  void Cmd(PackedUInt32) {
    Orders.Add(order);
  }
  /// Called on clients with an order that the server has sent. The player's own device has usually
  /// carried out the order already, and ignores it.
  template <CombatOrder order>
  void Rpc(PackedUInt32) {
    if (IsRemote()) Orders.Add(order);
  }
  template <CombatOrder order>
  void SendOrder(uint32_t version);

  /// The stance that was sent last. Empty after an attack, which may have changed the receivers'
  /// stance.
  std::optional<CombatOrder> last_sent_ = CombatOrder::Idle;
  float rest_timer_ = 0;
};

}  // namespace Vantor
