#pragma once

#include <optional>
#include <vector>

#include "entities/nodes/node_utils.h"
#include "game/event_observers.h"
#include "network/replication/declared_behavior.h"

namespace Vantor {

struct NodeOrder;

/// The serialised form of a `NodeOrder`, which sends a character along the links between the map's
/// nodes. The nodes and links are identified by their index, see `NodeUtils`.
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

/// Replicates a character's movement along the links between the map's nodes.
class NodeMovementNetworkBehavior final : public DeclaredBehavior<NodeMovementNetworkBehavior> {
 public:
  static constexpr uint32_t NODE_NETWORK_DIRTY_BIT = 1;
  /// Some events move a character without an order, for instance a swap. The server sends the new
  /// position after this many seconds.
  static constexpr float REST_TIME = 0.5F;
  /// If the server hasn't carried out an order after this many seconds, the client repeats the
  /// order. The server may have dropped it, because the character couldn't act. If repeating
  /// doesn't help, the client moves the character to its destination on the server.
  static constexpr float REMINDER_TIME = 2;
  /// The maximum number of orders that wait on the server. Further ones are dropped.
  static constexpr size_t MAX_WAITING = 16;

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

  void OnStartClient() override;
  void FixedUpdate(float dt) override;

 private:
  using Order = NetworkNodeOrder;

  void CmdNodeMove(Order order) {
    if (pending_.size() < MAX_WAITING) pending_.push_back(order);
  }
  void RpcNodeMove(Order order) { pending_.assign(1, order), is_retry_ = false; }
  Order GetOrder() const;
  void SendOrder(float dt);
  void Remind(float dt);
  void PublishPlace();
  void TakePlace();
  void CarryOutPending();
  /// Carries out a received order. Returns false if the order has to be retried.
  bool CarryOut(const Order& order);
  bool CarryOutOnServer(const Order& order);
  bool CarryOutOnClient(const Order& order);
  bool Walk(const NodeOrder& order);
  /// On the server: if the living hero was swapped out, gives the order to his successor, who
  /// continues his walk.
  void PassOn(const Order& order) const;
  /// Moves the character directly to the destination of the order.
  void TakeEnd(const Order& order);
  void TakeSpot(const Order& order);

  PackedUInt32 initial_node_index_ = NodeUtils::NO_MAP;
  /// Whether the server has published the character's first position, or this client has handled
  /// it.
  bool is_placed_ = false;
  /// Received orders that haven't been carried out. The server carries them out one after the
  /// other. A client only keeps the last one.
  std::vector<Order> pending_;
  /// Whether the character has already tried to carry out the first order in `pending_`.
  bool is_retry_ = false;
  /// On the server: the last movement order that was sent to the clients. On a client: the last
  /// movement order that was received from the server.
  std::optional<Order> last_order_;
  float rest_timer_ = 0;
  /// On a client: whether the player's last order was already sent to the server a second time.
  bool has_reminded_ = false;
  EventObservers own_orders_;
};

}  // namespace Vantor
