// Nodes that give a constant, or a random number.

#include "core/utils/sim_rand.h"
#include "platform/math/numbers.h"
#include "script/nodes/generic/generic_nodes.h"
#include "script/nodes/node_kit.h"

namespace Pellix {

namespace {

/// A node for a single value has one input, without a name.
const NodeFunction kValues[] = {
    {"BoolValueNode", {""}, [](bool value) { return value; }},
    {"IntValueNode", {""}, [](int32_t value) { return value; }},
    {"FloatValueNode", {""}, [](float value) { return value; }},
    {"StringValueNode", {""}, [](const TextValue& value) { return value; }},
    {"VectorValueNode", {""}, [](const Vector3& value) { return value; }},
    {"VectorValueFromFloatsNode",
     {"X", "Y", "Z"},
     [](float x, float y, float z) {
       return Vector3{x, y, z};
     }},
};

/// A new random number at each read, from "Min" to below "Max". Gives "Max" if "Min" isn't lower.
class RandomIntValueNode final : public ScriptNode {
  int32_t GetValue() {
    const int32_t min = min_.GetValue();
    const int32_t max = max_.GetValue();
    return min < max ? GetScript().GetRand().Range(min, max) : max;
  }

  ValueInput<int32_t> min_{this, "Min"};
  ValueInput<int32_t> max_{this, "Max"};
  ValueOutput<&RandomIntValueNode::GetValue> value_{this, "Value"};
};

/// Gives a random number in whole hundredths, or "Max" if "Min" isn't lower.
class RandomFloatValueNode final : public ScriptNode {
  float GetValue() {
    const float min = min_.GetValue();
    const float max = max_.GetValue();
    if (!(min < max)) return max;
    const int32_t hundredths =
        GetScript().GetRand().Range(Numbers::ToInt32(min * 100), Numbers::ToInt32(max * 100));
    return static_cast<float>(hundredths) * 0.01F;
  }

  ValueInput<float> min_{this, "Min"};
  ValueInput<float> max_{this, "Max"};
  ValueOutput<&RandomFloatValueNode::GetValue> value_{this, "Value"};
};

}  // namespace

void AddValueNodes(NodeTypes& types) {
  types.AddFunctions("Pellix.Script.Nodes.Values.{0}", kValues);
  types.Add<RandomIntValueNode>("Pellix.Script.Nodes.Values.RandomIntValueNode");
  types.Add<RandomFloatValueNode>("Pellix.Script.Nodes.Values.RandomFloatValueNode");
}

}  // namespace Pellix
