#pragma once

#include <optional>

#include "entities/nodes/node_utils.h"
#include "network/replication/declared_behavior.h"

namespace Vantor {

/// A `NodeOrder` as it travels: points and links by their index, see `NodeUtils`.
struct NetworkNodeOrder {
  PackedUInt32 LinkIndex;
  PackedUInt32 NodeIndex;
  uint8_t Direction = 0;
  bool IsReversed = false;
  PackedUInt32 SpotIndex;
  PackedUInt32 EndIndex;

  static constexpr std::tuple WIRE_FIELDS{
      &NetworkNodeOrder::LinkIndex,  &NetworkNodeOrder::NodeIndex, &NetworkNodeOrder::Direction,
      &NetworkNodeOrder::IsReversed, &NetworkNodeOrder::SpotIndex, &NetworkNodeOrder::EndIndex};
};

/// How a character walks along the map's links.
class NodeMovementNetworkBehavior final : public DeclaredBehavior<NodeMovementNetworkBehavior> {
 public:
  static constexpr uint32_t NODE_NETWORK_DIRTY_BIT = 1;
  /// Seconds after which a position is sent that was reached without an order, as by a swap.
  static constexpr float REST_TIME = 0.5F;
  /// Seconds after which an order is repeated that the server has not followed: it drops those for
  /// characters that aren't in play there yet. Without an order the device follows the server.
  static constexpr float REMINDER_TIME = 2;

  static constexpr auto GetCalls() {
    using Self = NodeMovementNetworkBehavior;
    return std::tuple{
        NetworkCall<&Self::CmdNodeMove>{NetworkInvokeType::Command, "NODE_MOVE_COMMAND"},
        NetworkCall<&Self::RpcNodeMove>{NetworkInvokeType::ClientRpc, "NODE_MOVE_RPC"}};
  }
  static constexpr auto GetFields() {
    return std::tuple{
        SyncField{&NodeMovementNetworkBehavior::initial_node_index_, NODE_NETWORK_DIRTY_BIT}};
  }

  void Update() override;
  void FixedUpdate(float dt) override;

 private:
  using Order = NetworkNodeOrder;

  void CmdNodeMove(Order order) { pending_ = order, is_retry_ = false; }
  void RpcNodeMove(Order order) { pending_ = order, is_retry_ = false; }
  Order GetOrder() const;
  void Tell(float dt);
  void Remind(float dt);
  void PublishPlace();
  void TakePlace();
  /// False if it has to be tried again.
  bool Carry(const Order& order);
  bool CarryOnServer(const Order& order);
  bool CarryOnClient(const Order& order);
  /// Puts the character where the server has him.
  void TakeEnd(const Order& order);
  void TakeSpot(const Order& order);

  PackedUInt32 initial_node_index_ = NodeUtils::NO_MAP;
  /// The clients know the first place, or this one has taken it.
  bool is_placed_ = false;
  std::optional<Order> pending_;
  bool is_retry_ = false;
  /// The last order that went to the clients.
  std::optional<Order> told_;
  float rest_timer_ = 0;
};

}  // namespace Vantor
