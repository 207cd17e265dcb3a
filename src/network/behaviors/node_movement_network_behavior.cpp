#include "network/behaviors/node_movement_network_behavior.h"

#include <algorithm>
#include <utility>

#include "combat/motion/node_movement_system.h"
#include "combat/player_orders.h"
#include "entities/characters/character_component.h"
#include "entities/movement/location.h"
#include "entities/movement/movement_sim_component.h"
#include "entities/nodes/node_network_manager.h"
#include "network/replication/network_component.h"
#include "teams/player_manager_component.h"

namespace Vantor {
namespace {

enum class Start { Here, Ahead, Elsewhere };

/// Whether an order begins where the hero is on the server, or ahead, at the end of his path. If he
/// is to turn around, sets `order.StartLink` to his link on the server, since he may be on another
/// link of his path on the player's device.
Start FindStart(const Entity& hero, NodeOrder& order) {
  auto& nodes = *hero.Get<NodeMovementComponent>();
  if (!order.StartLink) {
    if (order.IsReversed || order.StartNode != nodes.GetNodeDestination()) return Start::Elsewhere;
    const bool is_walking = hero.Is(&MovementSimComponent::IsEnrouteToDestination);
    return nodes.GetCurrentLink() && is_walking ? Start::Ahead : Start::Here;
  }
  const std::vector<NodeLink*>& path = nodes.GetLinkPath();
  if (path.empty() || !order.StartLink->IsReversible) return Start::Elsewhere;
  NodeLink* here = path[std::min(nodes.GetLinkIndex(), path.size() - 1)];
  NodeOrder back = order;
  back.IsReversed = !order.IsReversed;
  if (!nodes.HasWay(order, here) && !nodes.HasWay(back, here)) return Start::Elsewhere;
  order.StartLink = here;
  return Start::Here;
}

}  // namespace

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

void NodeMovementNetworkBehavior::OnStartClient() {
  // Every order is sent, even if the player gives several within a frame, since each may depend on
  // the previous one.
  own_orders_.OnClient(EventId::NodeMovementOrderIssued, [this](const Entity& hero) {
    if (&hero != &GetEntity() || !IsLocalPlayer()) return;
    Call<&NodeMovementNetworkBehavior::CmdNodeMove>(GetOrder());
  });
}

void NodeMovementNetworkBehavior::FixedUpdate(float dt) {
  if (!GetEntity().Has<NodeMovementComponent>()) return;
  if (!is_placed_) IsServer() ? PublishPlace() : TakePlace();
  const EntityHandle handle(&GetEntity());
  if (IsLocalPlayer() || PlayerOrders::CanApplyYet(GetEntity(), IsServer())) CarryOutPending();
  if (!handle.Find<NodeMovementComponent>()) return;
  if (!GetEntity().Is(&CharacterComponent::IsActive)) {
    // Makes `SendOrder` send the position again when the character is active again.
    if (IsServer()) last_order_.reset();
    return;
  }
  if (IsServer()) SendOrder(dt);
  if (IsLocalPlayer()) Remind(dt);
}

void NodeMovementNetworkBehavior::CarryOutPending() {
  const EntityHandle handle(&GetEntity());
  while (!pending_.empty() && CarryOut(Order(pending_.front()))) {
    if (!handle.Find<NodeMovementComponent>()) return;
    pending_.erase(pending_.begin());
    is_retry_ = false;
  }
}

void NodeMovementNetworkBehavior::Remind(float dt) {
  const Order order = GetOrder();
  const bool has_same_end = !last_order_ || order.EndIndex == last_order_->EndIndex;
  const bool is_known = has_same_end && (!last_order_ || order.SpotIndex == last_order_->SpotIndex);
  // While the character is stunned, its orders wait on the server, and aren't repeated.
  const bool is_stunned = !GetEntity().Is(&NodeMovementComponent::IsEnabled);
  rest_timer_ = is_known || is_stunned ? 0 : rest_timer_ + dt;
  if (is_known) has_reminded_ = false;
  if (rest_timer_ <= REMINDER_TIME) return;
  rest_timer_ = 0;
  if (has_same_end) return TakeSpot(*last_order_);
  order.Direction == 0 || std::exchange(has_reminded_, true)
      ? TakeEnd(*last_order_)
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
    // therefore also moves the character directly to its new position.
    TakeEnd(order);
    return true;
  }
  if (!link && !node) return false;
  return Walk({.Direction = direction,
               .IsReversed = order.IsReversed,
               .StartLink = link,
               .StartNode = node,
               .TargetNode = NodeUtils::GetCorrespondingNodeInfo(order.EndIndex),
               .TargetSpot = NodeUtils::GetCorrespondingNodeInfo(order.SpotIndex)});
}

bool NodeMovementNetworkBehavior::Walk(const NodeOrder& order) {
  return NodeMovementSystem::OrderNodeMoveTo(GetEntity(), order, std::exchange(is_retry_, true));
}

bool NodeMovementNetworkBehavior::CarryOutOnServer(const Order& order) {
  if (!PlayerOrders::CanAct(GetEntity())) {
    PassOn(order);
    return true;
  }
  auto& nodes = *GetEntity().Get<NodeMovementComponent>();
  NodeLink* link = NodeUtils::GetCorrespondingLinkInfo(order.LinkIndex);
  NodePoint* node = NodeUtils::GetCorrespondingNodeInfo(order.NodeIndex);
  const auto direction = static_cast<NodeLinkType>(order.Direction);
  const bool is_by_hand = direction >= NodeLinkType::Forward && direction <= NodeLinkType::Right;
  NodeOrder way = {
      .Direction = direction, .IsReversed = order.IsReversed, .StartLink = link, .StartNode = node};
  const bool is_along_link = !link || link->Type == direction;
  const Start start = is_by_hand && is_along_link ? FindStart(GetEntity(), way) : Start::Elsewhere;
  // An order that begins at the end of the hero's path waits until he has arrived there. Otherwise
  // he would leave the links.
  if (start == Start::Ahead) return false;
  // If the character can't carry out the order now, the order is retried in the next step. The
  // character may just be stunned for a moment.
  if (start == Start::Here && nodes.HasWay(way)) return Walk(way);
  if (const auto& owner = GetIdentity().ClientAuthorityOwner) {
    owner->LogRefusal(
        Format("[Server] Received invalid movement command. Ignoring command. netId:{0}",
               GetIdentity().NetId.Value));
  }
  return true;
}

void NodeMovementNetworkBehavior::PassOn(const Order& order) const {
  const auto* player = PlayerManagerComponent::Of(&GetEntity());
  if (!player || TagTeamInfo::IsDead(&GetEntity())) return;
  const Entity* successor = player->TagTeamInfo.GetActiveCharacter();
  const auto* network = successor ? successor->Get<NetworkComponent>() : nullptr;
  auto* behavior = network ? network->GetBehavior<NodeMovementNetworkBehavior>() : nullptr;
  if (behavior && behavior != this) behavior->CmdNodeMove(order);
}

}  // namespace Vantor
