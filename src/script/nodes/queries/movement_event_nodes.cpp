// Nodes for events of all entities that walk on the map's network, and of the camera.

#include "entities/nodes/node_movement_component.h"
#include "script/nodes/node_kit.h"
#include "script/nodes/queries/base_event_node.h"
#include "script/nodes/queries/query_nodes.h"

namespace Vantor {

namespace {

class WalkEventNode : public BaseEventNode {
 public:
  using BaseEventNode::BaseEventNode;

 protected:
  /// The id of a point of the network; empty for none.
  struct PointOutput {
    PointOutput(ScriptNode* node, std::string_view name) : Port(node, name) { Set(nullptr); }
    void Set(const NodePoint* point) {
      Port.Value.Assign(point ? std::string_view(point->Id) : "");
    }

    StoredOutput<TextValue> Port;
  };

  /// Fills the outputs of a derived class. False to ignore the event. The component may be null.
  virtual bool AcceptWalk(const NodeMovementComponent*) { return true; }

 private:
  bool Accept(Object* cookie) final {
    auto* entity = dynamic_cast<Entity*>(cookie);
    const auto* walk = ComponentOf<NodeMovementComponent>(entity);
    if (!entity || !AcceptWalk(walk)) return false;
    entity_.Value = entity;
    direction_.Value = walk ? walk->GetOrder().Direction : NodeLinkType::None;
    return true;
  }

  StoredOutput<Entity*> entity_{this, "Entity"};
  StoredOutput<NodeLinkType> direction_{this, "Movement Direction"};
};

/// Fires at each point of the path, including the last.
class OnArrivedEventNode final : public WalkEventNode {
 public:
  OnArrivedEventNode() : WalkEventNode(EventId::NodeDestinationReached, "Arrived") {}

 private:
  bool AcceptWalk(const NodeMovementComponent* walk) override {
    if (walk) point_.Set(walk->GetCurrentNode());
    return walk;
  }

  PointOutput point_{this, "MovementNode Id"};
};

class OnNodeMoveOrderEventNode final : public WalkEventNode {
 public:
  OnNodeMoveOrderEventNode()
      : WalkEventNode(EventId::NodeMovementOrderIssued, "Node Move Ordered") {}

 private:
  bool AcceptWalk(const NodeMovementComponent* walk) override {
    if (!walk) return false;
    source_.Set(walk->GetCurrentNode());
    destination_.Set(walk->GetNodeDestination());
    return true;
  }

  PointOutput source_{this, "Source MovementNode Id"};
  PointOutput destination_{this, "Destination MovementNode Id"};
};

}  // namespace

void AddMovementEventNodes(NodeTypes& types) {
  const std::string prefix = "Vantor.Script.Nodes.Events.";
  types.Add<OnArrivedEventNode>(prefix + "Movement.OnArrivedEventNode");
  types.Add<WalkEventNode>(prefix + "Movement.OnDestinationReachedEventNode",
                           EventId::NodeEndpointReached, "Destination Reached");
  types.Add<OnNodeMoveOrderEventNode>(prefix + "Movement.OnNodeMoveOrderEventNode");
  types.Add<BaseEventNode>(prefix + "Cameras.OnCameraArrivedEventNode",
                           EventId::CameraStoppedMoving, "Arrived");
  types.Add<BaseEventNode>(prefix + "Cameras.OnCameraMovedEventNode",
                           EventId::CameraHorizontalLookUpdated, "Moved");
}

}  // namespace Vantor
