// Nodes that make a character walk along the map's paths, or turn. Most give an order when their
// run begins, and wait until it is carried out. Cancelling a node doesn't stop the character.

#include <functional>

#include "ai/nodes/game_nodes.h"
#include "combat/motion/node_movement_system.h"
#include "combat/perception/ai_targeting_component.h"
#include "combat/player_orders.h"
#include "core/logging/debug.h"
#include "core/utils/math_utils.h"
#include "entities/map/sim_map.h"
#include "entities/movement/location.h"
#include "entities/movement/look_sim_component.h"
#include "entities/movement/movement_sim_component.h"
#include "entities/movement/rotation_components.h"
#include "game/game_service.h"

namespace Vantor {
namespace {

// Gives its order once, in OnOpen, and then only polls: OnUpdate waits while the entity is on its
// way and judges the result once it has stopped. The callback decides how to set out; the waiting
// is shared.
class MoveNode final : public LeafNode<MoveNode> {
 public:
  /// Returns whether the entity has set out.
  using Order = std::function<bool(Entity&, NodeMovementComponent&)>;
  enum class Arrival { Anywhere, AsOrdered };

  MoveNode(std::string description, Arrival arrival, Order order)
      : description_(std::move(description)), arrival_(arrival), order_(std::move(order)) {}
  std::string ToText() const override { return description_; }

 private:
  void OnOpen(FrameContext& context) override {
    auto* walk = context.Entity.Find<NodeMovementComponent>();
    const bool has_set_out = walk && order_(*context.Entity.Get(), *walk);
    // Looked up again, so that nothing here depends on the earlier pointer still being good after
    // the order has worked on the entity.
    walk = context.Entity.Find<NodeMovementComponent>();
    destination_ = has_set_out && walk ? walk->GetNodeDestination() : nullptr;
  }
  ProcessSignal OnUpdate(FrameContext& context) override {
    const auto* movement = context.Entity.Find<MovementSimComponent>();
    const auto* walk = context.Entity.Find<NodeMovementComponent>();
    // OnOpen returns no signal, so a refused order shows up here: it left destination_ null, and
    // the first update fails.
    if (!destination_ || !movement || !walk) return ProcessSignal::Failure;
    if (movement->IsEnrouteToDestination()) return ProcessSignal::Running;
    // If the node ordered a walk to A and a later order led the entity to B instead, it stops with
    // B as its current node while destination_ is still A: AsOrdered fails, Anywhere succeeds.
    return SucceedIf(arrival_ == Arrival::Anywhere || walk->GetCurrentNode() == destination_);
  }
  void ClearMemory() override { destination_ = nullptr; }
  void AddMemory(StateHash& hash) const override {
    // Shifted by one so that a walk to the node with index 0 hashes as 1 and differs from having
    // no destination, which hashes as 0.
    hash.Add(destination_ ? destination_->Index + 1 : 0);
  }

  std::string description_;
  Arrival arrival_;
  Order order_;
  /// Null if the order was refused.
  const NodePoint* destination_ = nullptr;
};

// Precondition of the link and search orders. A speed of 0 counts as a refusal, so the node fails
// instead of waiting for an entity that can't get anywhere.
bool CanSetOut(const Entity& entity) {
  const auto* movement = entity.Get<MovementSimComponent>();
  return PlayerOrders::IsAllowed(entity, HeroOrder::Run) && movement && movement->IsEnabled() &&
         movement->GetTotalSpeed() > 0;
}

// Goes back along the link the entity is on, with that link's own type as the direction. Without a
// current link, the order is refused.
bool OrderReverse(Entity& entity, NodeMovementComponent& walk) {
  NodeLink* link = walk.GetCurrentLink();
  return link && NodeMovementSystem::OrderNodeMoveTo(entity, {.Direction = link->Type,
                                                              .IsReversed = true,
                                                              .StartLink = link,
                                                              .StartNode = walk.GetCurrentNode()});
}

MoveNode MakeMoveUsingLink(NodeLinkType type) {
  const auto order = [type](Entity& entity, NodeMovementComponent& walk) {
    if (!CanSetOut(entity)) return false;
    // Comes before the current node is read, because the move has to start from the node that
    // holds after attaching.
    NodeMovementSystem::AttachToNetwork(entity);
    NodePoint* start = walk.GetCurrentNode();
    const auto is_open = [&](const NodeLink& link) { return link.IsAllowed(entity); };
    return start && start->GetOutgoingLink(type, is_open) &&
           NodeMovementSystem::OrderNodeMoveTo(entity, {.Direction = type, .StartNode = start});
  };
  return {Format("Node Link Type: {0}", type), MoveNode::Arrival::Anywhere, order};
}

// The search picks the endpoint, so MoveNode learns it only after the order and, being AsOrdered,
// succeeds only there. An entity without a targeting component still searches, with a null target.
MoveNode MakeMoveToAdjacentEndpoint(NodeOption option, bool is_strict, bool is_random) {
  const auto order = [=](Entity& entity, NodeMovementComponent&) {
    const auto* targeting = entity.Get<AITargetingComponent>();
    return CanSetOut(entity) &&
           NodeMovementSystem::OrderSearchNodeMove(
               entity, {.Option = option,
                        .Target = targeting ? targeting->GetFocusTarget() : nullptr,
                        .IsStrict = is_strict,
                        .IsRandom = is_random});
  };
  return {Format("Node Option: {0}\nIs Strict: {1}\nIs Random: {2}", option, is_strict, is_random),
          MoveNode::Arrival::AsOrdered, order};
}

// Ends the walk at the entity's ground position. An entity that isn't on its way, or has no
// location, is left untouched.
void StopWhereItIs(MovementSimComponent& movement) {
  const auto* location = movement.GetAttachedEntity()->Get<LocationSimComponent>();
  if (location && movement.IsEnrouteToDestination()) {
    movement.StopMoving(location->GetGroundPosition());
  }
}

// Computes the direction once, when it opens, and then waits for the turn to end. A body that
// moves while turning still ends up facing the way worked out at the start. The goal lives in the
// rotation component, so the node has no memory to clear.
class RotateNode final : public LeafNode<RotateNode> {
 public:
  /// The direction to face; zero keeps the present one.
  using Direction = std::function<Vector3(const RotationSimComponent&)>;

  RotateNode(std::string description, Direction direction)
      : description_(std::move(description)), direction_(std::move(direction)) {}
  std::string ToText() const override { return description_; }

 private:
  void OnOpen(FrameContext& context) override {
    auto* rotation = context.Entity.Find<RotationSimComponent>();
    if (rotation) rotation->SetDestinationFacing(direction_(*rotation));
  }
  ProcessSignal OnUpdate(FrameContext& context) override {
    const auto* rotation = context.Entity.Find<RotationSimComponent>();
    if (!rotation) return ProcessSignal::Failure;
    return rotation->IsRotating() ? ProcessSignal::Running : ProcessSignal::Success;
  }

  std::string description_;
  Direction direction_;
};

Vector3 GetLevelDirection(const RotationSimComponent& body, const Vector3& point) {
  const auto* location = body.GetAttachedEntity()->Get<LocationSimComponent>();
  if (!location) return {};
  // Flattened before it is normalized, so the result keeps full length even if the point lies far
  // above or below the entity; the other order would shorten it.
  return Normalized(MathUtils::Flatten(point - location->GetPosition()));
}

/// Positive degrees turn to the right.
RotateNode MakeRotateAngles(int32_t degrees) {
  const Quaternion turn = Quaternion::FromAxis(static_cast<float>(degrees), Vector3::Up());
  return {Format("Angles: {0}", degrees), [turn](const RotationSimComponent& body) {
            // Relative to the facing when the node opens, so two runs of 90 add up to 180. Only
            // the resulting direction is passed on: 270 asks for the same facing as -90, and 360
            // for the present one.
            return body.GetCurrentFacingRot() * turn * Vector3::Forward();
          }};
}

RotateNode MakeRotateTowardPosition(float x, float y, float z) {
  return {Format("Position: {0},{1},{2}", x, y, z), [=](const RotationSimComponent& body) {
            return GetLevelDirection(body, {x, y, z});
          }};
}

RotateNode MakeRotateTowardActionPoint(std::string id) {
  // Copies id, which has to happen before the return below moves the string into the description.
  // The point is looked up whenever the node opens, so it needn't exist when the node is made.
  const auto direction = [id](const RotationSimComponent& body) {
    SimMap* map = GameService::GetSim().Map.Get();
    if (const ActionPoint* point = map ? map->GetActionPointManager().Find(id) : nullptr) {
      return GetLevelDirection(body, point->GetPosition());
    }
    Debug::LogErrorFormat("[RotateTowardActionPointNode] action point id {0} not found", id);
    return Vector3();
  };
  return {"ActionPointId: " + std::move(id), direction};
}

RotateNode MakeRotateTowardNetworkPoint(std::string id) {
  const auto direction = [id](const RotationSimComponent& body) {
    const NodeNetworkManager* networks = NodeNetworkManager::GetCurrent();
    if (const NodePoint* point = networks ? networks->GetPoint(id) : nullptr) {
      return GetLevelDirection(body, point->Position);
    }
    Debug::LogErrorFormat("[RotateTowardNetworkNodeNode] network point id {0} not found", id);
    return Vector3();
  };
  return {"NetworkPointId: " + std::move(id), direction};
}

/// Aims straight ahead. Faster characters aim at a more distant point.
class LineUpAimToFacingNode final : public LeafNode<LineUpAimToFacingNode> {
  ProcessSignal OnUpdate(FrameContext& context) override {
    auto* look = context.Entity.Find<LookSimComponent>();
    const auto* location = context.Entity.Find<LocationSimComponent>();
    const auto* rotation = context.Entity.Find<RotationSimComponent>();
    const auto* movement = context.Entity.Find<MovementSimComponent>();
    if (!look || !location || !rotation) return ProcessSignal::Failure;
    // The distance covered in one frame: speed 6 with a DeltaTime of 0.05 aims 0.3 ahead. Movement
    // is optional, unlike the three components checked above; without it, the point lies 1 ahead.
    const float distance =
        movement ? movement->GetTotalSpeed() * static_cast<float>(context.DeltaTime) : 1;
    look->CommandLookAt(location->GetPosition() + rotation->GetCurrentFacingDir() * distance);
    return ProcessSignal::Success;
  }
};

}  // namespace

// In the calls of `add`, the second string names the factory's parameters in their order,
// separated by spaces, so a new parameter needs a change in both places.
void AddMovementNodes(BehaviorNodeTypes& types) {
  const auto add = [&](auto... row) { types.push_back(BehaviorNodeType::Of(row...)); };
  add("MoveInReverseNode", "",
      [] { return MoveNode("", MoveNode::Arrival::Anywhere, OrderReverse); });
  add("MoveUsingLinkNode", "linkType", MakeMoveUsingLink);
  add("MoveToAdjacentEndpointNode", "nodeOption isStrict isRandom", MakeMoveToAdjacentEndpoint);
  add("RotateAnglesNode", "angles", MakeRotateAngles);
  add("RotateTowardActionPointNode", "actionPointId", MakeRotateTowardActionPoint);
  add("RotateTowardNetworkPointNode", "networkNodeId", MakeRotateTowardNetworkPoint);
  add("RotateTowardPositionNode", "targetPositionX targetPositionY targetPositionZ",
      MakeRotateTowardPosition);
  add("LineUpAimToFacingNode", "", [] { return LineUpAimToFacingNode(); });
  types.push_back(BehaviorNodeType::Leaf("StopMoveNode", StopWhereItIs));
}

}  // namespace Vantor
