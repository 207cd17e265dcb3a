#include "network/behaviors/node_movement_network_behavior.h"

#include <utility>

#include "combat/motion/node_movement_system.h"
#include "combat/player_orders.h"
#include "entities/characters/character_component.h"
#include "entities/movement/location.h"
#include "entities/nodes/node_network_manager.h"

namespace Vantor {

NodeMovementNetworkBehavior::Order NodeMovementNetworkBehavior::GetOrder() const {
  const auto& nodes = *GetEntity().Get<NodeMovementComponent>();
  const NodeOrder& order = nodes.GetOrder();
  return {.LinkIndex = NodeUtils::GetIndexFor(order.StartLink),
          .NodeIndex = NodeUtils::GetIndexFor(order.StartNode),
          .Direction = static_cast<uint8_t>(order.Direction),
          .IsReversed = order.IsReversed,
          .SpotIndex = NodeUtils::GetIndexFor(nodes.GetNodeDestinationSpot()),
          .EndIndex = NodeUtils::GetIndexFor(nodes.GetNodeDestination())};
}

void NodeMovementNetworkBehavior::Update() {
  const auto* nodes = GetEntity().Get<NodeMovementComponent>();
  if (IsLocalPlayer() && nodes && HasNewVersion(*nodes)) {
    Call<&NodeMovementNetworkBehavior::CmdNodeMove>(GetOrder());
  }
}

void NodeMovementNetworkBehavior::FixedUpdate(float dt) {
  if (!GetEntity().Has<NodeMovementComponent>()) return;
  if (!is_placed_) IsServer() ? PublishPlace() : TakePlace();
  if (pending_ && (IsLocalPlayer() || PlayerOrders::CanApplyYet(GetEntity(), IsServer()))) {
    const EntityHandle handle(&GetEntity());
    const bool is_done = CarryOut(*pending_);
    if (!handle.Find<NodeMovementComponent>()) return;
    if (is_done) pending_.reset();
    is_retry_ = true;
  }
  if (!GetEntity().Is(&CharacterComponent::IsInPlay)) {
    // Makes `SendOrder` send the position again after the character's return.
    if (IsServer()) last_order_.reset();
    return;
  }
  if (IsServer()) SendOrder(dt);
  if (IsLocalPlayer()) Remind(dt);
}

void NodeMovementNetworkBehavior::Remind(float dt) {
  const Order order = GetOrder();
  const bool has_same_end = !last_order_ || order.EndIndex == last_order_->EndIndex;
  const bool is_known = has_same_end && (!last_order_ || order.SpotIndex == last_order_->SpotIndex);
  rest_timer_ = is_known ? 0 : rest_timer_ + dt;
  if (rest_timer_ <= REMINDER_TIME) return;
  rest_timer_ = 0;
  if (has_same_end) return TakeSpot(*last_order_);
  order.Direction == 0 ? TakeEnd(*last_order_)
                       : Call<&NodeMovementNetworkBehavior::CmdNodeMove>(order);
}

void NodeMovementNetworkBehavior::SendOrder(float dt) {
  const Order order = GetOrder();
  const bool is_known = last_order_ && order.EndIndex == last_order_->EndIndex &&
                        order.SpotIndex == last_order_->SpotIndex;
  rest_timer_ = is_known ? 0 : rest_timer_ + dt;
  const bool is_new = HasNewVersion(*GetEntity().Get<NodeMovementComponent>());
  if (!is_new && rest_timer_ <= REST_TIME) return;
  rest_timer_ = 0;
  last_order_ = order;
  Call<&NodeMovementNetworkBehavior::RpcNodeMove>(order);
}

void NodeMovementNetworkBehavior::PublishPlace() {
  const NodePoint* place = GetEntity().Get<NodeMovementComponent>()->GetNodeDestination();
  if (!place) return;
  SetSyncVar(initial_node_index_, PackedUInt32(NodeUtils::GetIndexFor(place)),
             NODE_NETWORK_DIRTY_BIT);
  is_placed_ = true;
}

void NodeMovementNetworkBehavior::TakePlace() {
  const NodeNetworkManager* manager = NodeNetworkManager::GetCurrent();
  NodePoint* place = NodeUtils::GetCorrespondingNodeInfo(initial_node_index_);
  // The map's nodes may be loaded after the characters that stand on them. The character is then
  // placed in a later step.
  if (!place || !manager->IsNodeNetworkAvailable()) return;
  auto& nodes = *GetEntity().Get<NodeMovementComponent>();
  is_placed_ = true;
  if (nodes.GetNodeNetwork()) return;
  nodes.AssignTargetNode(place);
  nodes.MoveToAssignedEndpoint(true);
}

bool NodeMovementNetworkBehavior::CarryOut(const Order& order) {
  if (IsServer()) return CarryOutOnServer(order);
  const NodePoint* end = NodeUtils::GetCorrespondingNodeInfo(order.EndIndex);
  const auto goes_there = [&] {
    const auto* nodes = GetEntity().Get<NodeMovementComponent>();
    return end && nodes && nodes->GetNodeDestination() == end;
  };
  last_order_ = order;
  // The hero of this device's player is usually running already, without waiting for the server.
  // Only other characters must start now.
  if (!IsLocalPlayer() && !goes_there() && !CarryOutOnClient(order)) return false;
  // A destination can have several spots to stand on. The character must take the spot that the
  // server has chosen, even if this device has predicted a different one.
  if (goes_there()) TakeSpot(order);
  return true;
}

void NodeMovementNetworkBehavior::TakeSpot(const Order& order) {
  NodeMovementSystem::UpdatePathWithDifferentSpot(
      GetEntity(), NodeUtils::GetCorrespondingNodeInfo(order.SpotIndex));
}

void NodeMovementNetworkBehavior::TakeEnd(const Order& order) {
  NodePoint* end = NodeUtils::GetCorrespondingNodeInfo(order.EndIndex);
  auto* location = GetEntity().Get<LocationSimComponent>();
  if (!end || !location) return;
  auto& nodes = *GetEntity().Get<NodeMovementComponent>();
  nodes.AssignTargetNode(end);
  TakeSpot(order);
  location->MoveTo(
      (nodes.GetNodeDestinationSpot() ? nodes.GetNodeDestinationSpot() : end)->Position);
  nodes.MoveToAssignedEndpoint(false);
}

bool NodeMovementNetworkBehavior::CarryOutOnClient(const Order& order) {
  NodeLink* link = NodeUtils::GetCorrespondingLinkInfo(order.LinkIndex);
  NodePoint* node = NodeUtils::GetCorrespondingNodeInfo(order.NodeIndex);
  const auto direction = static_cast<NodeLinkType>(order.Direction);
  if (direction == NodeLinkType::None) {
    // The server has moved the character without an order, for instance by a swap. The client
    // therefore moves it there directly too.
    TakeEnd(order);
    return true;
  }
  if (!link && !node) return false;
  return NodeMovementSystem::OrderNodeMoveTo(
      GetEntity(),
      {.Direction = direction,
       .IsReversed = order.IsReversed,
       .StartLink = link,
       .StartNode = node,
       .TargetNode = NodeUtils::GetCorrespondingNodeInfo(order.EndIndex),
       .TargetSpot = NodeUtils::GetCorrespondingNodeInfo(order.SpotIndex)},
      is_retry_);
}

bool NodeMovementNetworkBehavior::CarryOutOnServer(const Order& order) {
  if (!PlayerOrders::CanAct(GetEntity())) return true;
  NodeLink* link = NodeUtils::GetCorrespondingLinkInfo(order.LinkIndex);
  NodePoint* node = NodeUtils::GetCorrespondingNodeInfo(order.NodeIndex);
  const NodeNetwork* network = GetEntity().Get<NodeMovementComponent>()->GetNodeNetwork();
  const auto direction = static_cast<NodeLinkType>(order.Direction);
  const bool is_by_hand = direction >= NodeLinkType::Forward && direction <= NodeLinkType::Right;
  const bool is_elsewhere =
      (node && &node->Network != network) || (link && &link->Source.Network != network);
  const NodeOrder way = {
      .Direction = direction, .IsReversed = order.IsReversed, .StartLink = link, .StartNode = node};
  auto& nodes = *GetEntity().Get<NodeMovementComponent>();
  if (!is_by_hand || (network && is_elsewhere) || !nodes.HasWay(way)) {
    if (const auto& owner = GetIdentity().ClientAuthorityOwner) {
      owner->LogRefusal(
          Format("[Server] Received invalid movement command. Ignoring command. netId:{0}",
                 GetIdentity().NetId.Value));
    }
    return true;
  }
  // If the character can't carry out the order now, the order is retried in the next step. The
  // character may just be stunned for a moment.
  return NodeMovementSystem::OrderNodeMoveTo(GetEntity(), way, is_retry_);
}

}  // namespace Vantor
