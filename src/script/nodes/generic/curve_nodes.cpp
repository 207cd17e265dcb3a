// Nodes that give the points of a curve.

#include <algorithm>
#include <cmath>

#include "core/utils/easing.h"
#include "platform/text/format.h"
#include "platform/text/text.h"
#include "script/nodes/generic/generic_nodes.h"
#include "script/nodes/node_kit.h"

namespace Pellix {

namespace {

/// A point on the path of something thrown: a parabola whose top lies "Relative Apex Height" above
/// the destination.
class Vector3ArcLerpNode final : public ScriptNode {
  Vector3 GetPoint() {
    // The height of the top is only read when the origin or destination has changed.
    if (!(origin_input_.GetValue() == origin_) ||
        !(destination_input_.GetValue() == destination_)) {
      origin_ = origin_input_.GetValue();
      destination_ = destination_input_.GetValue();
      apex_ = apex_input_.GetValue();
    }
    const float pct = pct_input_.GetValue();
    const float t = pct > 0 ? std::min(pct, 1.0F) : 0;  // Also for NaN.
    if (origin_ == destination_) return origin_;
    const float drop = origin_.Y - destination_.Y;
    // A top below one of the ends is impossible: the curve then only passes through both.
    const float root = std::sqrt(std::max(apex_ * (apex_ - drop), 0.0F));
    Vector3 point = Lerp(origin_, destination_, t);
    const float rise = (2 * root + 2 * apex_ - drop) * t * (1 - t);
    if (std::isfinite(rise)) point.Y += rise;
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

/// "End Value" is the total change, not the final value.
class FloatEaseNode final : public ScriptNode {
 public:
  std::string GetName() const override {
    return Format("<color=#32cd32>{0}</color>", Text::ToUpper(ScriptNode::GetName()));
  }

 private:
  void OnGraphStopped() override { ease_ = nullptr; }

  float GetEasedValue() {
    if (!ease_) ease_ = FindEasing(method_.GetValue());
    const float pct = pct_.GetValue();
    const float start = start_.GetValue();
    return ease_(pct, start, end_.GetValue(), 1);
  }

  static EasingDelegate FindEasing(const TextValue& name) {
    const EasingDelegate ease = Easing::GetDelegate(ParseMember<EaseType>(name));
    if (!ease) throw ArgumentException(Format("The easing method {0} has no curve", name.Get()));
    return ease;
  }

  EasingDelegate ease_ = nullptr;
  ValueInput<TextValue> method_{this, "Ease Method"};
  ValueInput<float> start_{this, "Start Value"};
  ValueInput<float> end_{this, "End Value"};
  ValueInput<float> pct_{this, "Pct"};
  ValueOutput<&FloatEaseNode::GetEasedValue> eased_value_{this, "Eased Value"};
};

}  // namespace

void AddCurveNodes(NodeTypes& types) {
  types.Add<Vector3ArcLerpNode>("Pellix.Script.Nodes.Math.Vector3ArcLerpNode");
  types.Add<FloatEaseNode>("Pellix.Script.Nodes.Math.FloatEaseNode");
}

}  // namespace Pellix
