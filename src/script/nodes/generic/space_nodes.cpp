// Nodes for positions and directions, and for the script's own entity.

#include "entities/movement/location.h"
#include "platform/math/quaternion.h"
#include "script/nodes/generic/generic_nodes.h"
#include "script/nodes/node_kit.h"

namespace Pellix {

namespace {

class SelfNode final : public ScriptNode {
  Entity* GetEntity() { return GetScript().GetEntity(); }
  bool Renew() override { return true; }

  ValueOutput<&SelfNode::GetEntity> entity_{this, "Entity"};
};

/// Gives zero vectors for an entity without a location.
class EntityTransformNode final : public ScriptNode {
  const Vantor::LocationSimComponent* GetLocation() const {
    return ComponentOf<Vantor::LocationSimComponent>(input_.GetValue());
  }

  bool Renew() override { return true; }

  Vector3 GetPosition() const {
    const auto* location = GetLocation();
    return location ? location->GetPosition() : Vector3();
  }
  Vector3 GetRotation() const {
    const auto* location = GetLocation();
    return location ? location->GetSimObject()->GetEulerAngles() : Vector3();
  }
  Vector3 GetGroundPosition() const {
    const auto* location = GetLocation();
    return location ? location->GetGroundPosition() : Vector3();
  }

  SelfInput input_{this, "Entity"};
  ValueOutput<&EntityTransformNode::GetPosition> position_{this, "Position"};
  ValueOutput<&EntityTransformNode::GetRotation> rotation_{this, "Rotation"};
  ValueOutput<&EntityTransformNode::GetGroundPosition> ground_position_{this, "Ground Position"};
};

class RotationToDirectionsNode final : public ScriptNode {
  Vector3 Rotate(const Vector3& axis) const {
    return Quaternion::FromEuler(input_.GetValue()) * axis;
  }
  Vector3 GetForward() const { return Rotate(Vector3::Forward()); }
  Vector3 GetRight() const { return Rotate(Vector3::Right()); }
  Vector3 GetUp() const { return Rotate(Vector3::Up()); }

  ValueInput<Vector3> input_{this, "Rotation"};
  ValueOutput<&RotationToDirectionsNode::GetForward> forward_{this, "Forward"};
  ValueOutput<&RotationToDirectionsNode::GetRight> right_{this, "Right"};
  ValueOutput<&RotationToDirectionsNode::GetUp> up_{this, "Up"};
};

class VectorMembersNode final : public ScriptNode {
  float GetX() const { return input_.GetValue().X; }
  float GetY() const { return input_.GetValue().Y; }
  float GetZ() const { return input_.GetValue().Z; }

  ValueInput<Vector3> input_{this, "Vector"};
  ValueOutput<&VectorMembersNode::GetX> x_{this, "x"};
  ValueOutput<&VectorMembersNode::GetY> y_{this, "y"};
  ValueOutput<&VectorMembersNode::GetZ> z_{this, "z"};
};

}  // namespace

void AddSpaceNodes(NodeTypes& types) {
  types.Add<SelfNode>("Pellix.Script.Nodes.Queries.SelfNode");
  types.Add<EntityTransformNode>("Pellix.Script.Nodes.Queries.Entities.EntityTransformNode");
  types.Add<RotationToDirectionsNode>(
      "Pellix.Script.Nodes.Queries.Members.RotationToDirectionsNode");
  types.Add<VectorMembersNode>("Pellix.Script.Nodes.Queries.Members.VectorMembersNode");
}

}  // namespace Pellix
