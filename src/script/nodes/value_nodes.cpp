// Nodes that tell where things are, and values that need more than a function.

#include <algorithm>
#include <cmath>

#include "core/utils/easing.h"
#include "core/utils/sim_rand.h"
#include "entities/movement/location.h"
#include "platform/format.h"
#include "platform/numbers.h"
#include "platform/quaternion.h"
#include "platform/text.h"
#include "script/node_kit.h"

namespace Pellix {

namespace {

class SelfNode final : public ScriptNode {
  Entity* GetEntity() { return GetScript().GetEntity(); }

  // Port's constructor adds the port to the node it is given, so a node needs no separate list of
  // its ports.
  ValueOutput<&SelfNode::GetEntity> entity_{this, "Entity"};
};

/// Zero vectors for an entity that is nowhere.
class EntityTransformNode final : public ScriptNode {
  // Looked up again for each output read. If the connected source throws, SelfInput passes the
  // exception on, so no other entity's place is returned.
  const Vantor::LocationSimComponent* GetLocation() const {
    return ComponentOf<Vantor::LocationSimComponent>(input_.GetValue());
  }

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

// x, y and z each read the input separately. If the connected output gives a new vector at each
// read, the three numbers need not belong to one vector.
class VectorMembersNode final : public ScriptNode {
  float GetX() const { return input_.GetValue().X; }
  float GetY() const { return input_.GetValue().Y; }
  float GetZ() const { return input_.GetValue().Z; }

  ValueInput<Vector3> input_{this, "Vector"};
  ValueOutput<&VectorMembersNode::GetX> x_{this, "x"};
  ValueOutput<&VectorMembersNode::GetY> y_{this, "y"};
  ValueOutput<&VectorMembersNode::GetZ> z_{this, "z"};
};

/// A point on the way of something thrown: a parabola whose top lies above the destination.
class Vector3ArcLerpNode final : public ScriptNode {
  Vector3 GetPoint() {
    // The height of the top counts from when an end moves.
    if (!(origin_input_.GetValue() == origin_) ||
        !(destination_input_.GetValue() == destination_)) {
      // Both ends and the apex are taken together, so a new "Relative Apex Height" alone changes
      // nothing until an end moves.
      origin_ = origin_input_.GetValue();
      destination_ = destination_input_.GetValue();
      apex_ = apex_input_.GetValue();
    }
    const float pct = pct_input_.GetValue();
    const float t = pct > 0 ? std::min(pct, 1.0F) : 0;  // Also for what is no number.
    // Without this, equal ends with a positive apex would give a hop straight up and back down.
    if (origin_ == destination_) return origin_;
    const float drop = origin_.Y - destination_.Y;
    // No parabola has its top below one of its ends; the curve then only meets both.
    const float root = std::sqrt(std::max(apex_ * (apex_ - drop), 0.0F));
    Vector3 point = Lerp(origin_, destination_, t);
    // t * (1 - t) is zero at both ends, so only the way between is bent. The factor puts the top
    // apex_ above the destination: from Y 3 to Y 0 with apex_ 4, drop is 3, root is 2 and the
    // factor is 9. At t = 1/3 the straight line is at 2 and the term adds 2, which gives 4.
    point.Y += (2 * root + 2 * apex_ - drop) * t * (1 - t);
    return point;
  }

  Vector3 origin_;
  Vector3 destination_;
  float apex_ = 0;
  ValueInput<Vector3> origin_input_{this, "Origin"};
  ValueInput<Vector3> destination_input_{this, "Destination"};
  ValueInput<float> apex_input_{this, "Relative Apex Height"};
  ValueInput<float> pct_input_{this, "Pct"};
  ValueOutput<&Vector3ArcLerpNode::GetPoint> value_{this, "Value"};
};

/// "End Value" is what is added in the end, not where that leads.
class FloatEaseNode final : public ScriptNode {
 public:
  // The name is upper-cased before it is wrapped, so the tag itself stays as written.
  std::string GetName() const override {
    return Format("<color=#32cd32>{0}</color>", Text::ToUpper(ScriptNode::GetName()));
  }

 private:
  void OnGraphStopped() override { ease_ = nullptr; }

  float GetEasedValue() {
    // Kept from the first read until the graph stops, so a change of "Ease Method" during a run
    // has no effect. After a failed lookup ease_ is still null and the next read tries again.
    if (!ease_) ease_ = FindEasing(method_.GetValue().Get());
    const float pct = pct_.GetValue();
    const float start = start_.GetValue();
    // The length is 1, so pct is the share of the way done: Start 2 and End 3 arrive at 5. Unlike
    // in the arc node, pct is not clamped here.
    return ease_(pct, start, end_.GetValue(), 1);
  }

  static EasingDelegate FindEasing(std::string_view name) {
    const std::optional<EaseType> type = EnumTable<EaseType>::Find(name);
    const EasingDelegate ease = type ? Easing::GetDelegate(*type) : nullptr;
    // Covers an unknown name as well as a type without a delegate, so ease_ never gets null from
    // here. ValueInput::GetValue catches the exception, fails this node and returns its own
    // constant.
    if (!ease) throw ArgumentException(Format("There is no easing method \"{0}\"", name));
    return ease;
  }

  EasingDelegate ease_ = nullptr;
  ValueInput<TextValue> method_{this, "Ease Method"};
  ValueInput<float> start_{this, "Start Value"};
  ValueInput<float> end_{this, "End Value"};
  ValueInput<float> pct_{this, "Pct"};
  ValueOutput<&FloatEaseNode::GetEasedValue> eased_value_{this, "Eased Value"};
};

/// Draws anew at each read, from "Min" to below "Max".
class RandomIntValueNode final : public ScriptNode {
  int32_t GetValue() {
    const int32_t min = min_.GetValue();
    const int32_t max = max_.GetValue();
    // Max itself comes out only for an empty or reversed range: 3 and 3 give 3, 9 and 5 give 5.
    // Nothing is drawn then, so the random sequence does not advance.
    return min < max ? GetScript().GetRand().Range(min, max) : max;
  }

  ValueInput<int32_t> min_{this, "Min"};
  ValueInput<int32_t> max_{this, "Max"};
  ValueOutput<&RandomIntValueNode::GetValue> value_{this, "Value"};
};

/// In whole hundredths.
class RandomFloatValueNode final : public ScriptNode {
  float GetValue() {
    const float min = min_.GetValue();
    const float max = max_.GetValue();
    // Negated so that NaN on either side also ends here and does not reach the integer conversion.
    if (!(min < max)) return max;
    // Max stays excluded by one hundredth: 0.5 and 2 become Range(50, 200), so the results run
    // from 0.5 to 1.99.
    const int32_t hundredths =
        GetScript().GetRand().Range(Numbers::ToInt32(min * 100), Numbers::ToInt32(max * 100));
    return static_cast<float>(hundredths) * 0.01F;
  }

  ValueInput<float> min_{this, "Min"};
  ValueInput<float> max_{this, "Max"};
  ValueOutput<&RandomFloatValueNode::GetValue> value_{this, "Value"};
};

}  // namespace

// The classes are local to this file and become reachable only here. The names are plain strings,
// so renaming or moving a class does not change them.
void AddValueNodes(NodeTypes& types) {
  types.Add<SelfNode>("Pellix.Script.Nodes.Queries.SelfNode");
  types.Add<EntityTransformNode>("Pellix.Script.Nodes.Queries.Entities.EntityTransformNode");
  types.Add<RotationToDirectionsNode>(
      "Pellix.Script.Nodes.Queries.Members.RotationToDirectionsNode");
  types.Add<VectorMembersNode>("Pellix.Script.Nodes.Queries.Members.VectorMembersNode");
  types.Add<Vector3ArcLerpNode>("Pellix.Script.Nodes.Math.Vector3ArcLerpNode");
  types.Add<FloatEaseNode>("Pellix.Script.Nodes.Math.FloatEaseNode");
  types.Add<RandomIntValueNode>("Pellix.Script.Nodes.Values.RandomIntValueNode");
  types.Add<RandomFloatValueNode>("Pellix.Script.Nodes.Values.RandomFloatValueNode");
}

}  // namespace Pellix
