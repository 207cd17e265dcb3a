// Nodes that choose an output by a value, by their state or by chance, and nodes that join flows.

#include <bitset>

#include "core/utils/sim_rand.h"
#include "platform/text/text.h"
#include "script/nodes/generic/generic_nodes.h"
#include "script/nodes/node_kit.h"

namespace Pellix {

namespace {

class SwitchBoolNode final : public ScriptNode {
  void Trigger(Flow flow) { (condition_.GetValue() ? true_ : false_).Call(flow); }

  ScriptInput<&SwitchBoolNode::Trigger> trigger_{this, "Trigger"};
  ValueInput<bool> condition_{this, "Condition"};
  ScriptOutput true_{this, "True"};
  ScriptOutput false_{this, "False"};
};

/// Fires "==" or "!=", and then ">" or "<" unless the values are equal or one is null.
class SwitchComparisonNode final : public ScriptNode {
  void Trigger(Flow flow) {
    const AnyValue a = a_.GetValue();
    const AnyValue b = b_.GetValue();
    if (a.IsNull() || b.IsNull()) {
      (a == b ? equal_ : not_equal_).Call(flow);
      return;
    }
    (AnyValue::Compare(a, b) == 0 ? equal_ : not_equal_).Call(flow);
    if (CompareAgain() > 0) greater_.Call(flow);
    if (CompareAgain() < 0) less_.Call(flow);
  }

  /// Reads the values again: an earlier output's flow may have changed them or ended the script.
  int CompareAgain() const {
    const AnyValue a = a_.GetValue();
    const AnyValue b = b_.GetValue();
    return a.IsNull() || b.IsNull() ? 0 : AnyValue::Compare(a, b);
  }

  ScriptInput<&SwitchComparisonNode::Trigger> trigger_{this, "Trigger"};
  ValueInput<AnyValue> a_{this, "A"};
  ValueInput<AnyValue> b_{this, "B"};
  ScriptOutput equal_{this, "=="};
  ScriptOutput not_equal_{this, "!="};
  ScriptOutput greater_{this, ">"};
  ScriptOutput less_{this, "<"};
};

class SwitchIntNode final : public ScriptNode {
  void Trigger(Flow flow) { outputs_.At(index_.GetValue()).Call(flow); }

  ScriptInput<&SwitchIntNode::Trigger> trigger_{this, "Trigger"};
  ValueInput<int32_t> index_{this, "Index"};
  PortList<ScriptOutput> outputs_{this, "", 4};
};

/// Fires all outputs whose text equals the input, ignoring case and blanks at the ends.
class SwitchStringNode final : public ScriptNode {
  bool SetComparisonOutputs(std::span<const std::string_view> texts) override {
    if (texts.size() > PortListBase::MAX_COUNT) return false;
    texts_.assign(texts.begin(), texts.end());
    outputs_.SetCount(static_cast<int>(texts.size()));
    return true;
  }

  void Trigger(Flow flow) {
    for (size_t i = 0; i < texts_.size(); i++) {
      const TextValue value = value_.GetValue();
      const bool is_match =
          value.IsNull() ? texts_[i].empty()
                         : Text::EqualsIgnoreCase(Text::Trim(texts_[i]), Text::Trim(value.Get()));
      if (is_match) outputs_.At(static_cast<int>(i)).Call(flow);
    }
  }

  std::vector<std::string> texts_;
  ValueInput<TextValue> value_{this, "Value"};
  PortList<ScriptOutput> outputs_{this, "", 0, PortFamily::None};
  ScriptInput<&SwitchStringNode::Trigger> trigger_{this, "Trigger"};
};

/// Fires when all inputs have been triggered, and then starts again.
class AndMergeNode final : public ScriptNode {
  void Trigger(Flow flow) {
    triggered_.set(static_cast<size_t>(inputs_.IndexOf(*flow.Input)));
    if (static_cast<int>(triggered_.count()) < inputs_.GetCount()) return;
    triggered_.reset();
    out_.Call(flow);
  }

  std::bitset<PortListBase::MAX_COUNT> triggered_;
  PortList<ScriptInput<&AndMergeNode::Trigger>> inputs_{this, "", 2};
  ScriptOutput out_{this, "Out"};
};

class OrMergeNode final : public ScriptNode {
  void Trigger(Flow flow) { out_.Call(flow); }

  PortList<ScriptInput<&OrMergeNode::Trigger>> inputs_{this, "", 2};
  ScriptOutput out_{this, "Out"};
};

class ToggleNode final : public ScriptNode {
  void Trigger(Flow flow) { (is_on_ ? on_ : off_).Call(flow); }
  void Toggle(Flow) { is_on_ = !is_on_; }

  bool is_on_ = true;
  ScriptInput<&ToggleNode::Trigger> trigger_{this, "Trigger"};
  ScriptInput<&ToggleNode::Toggle> toggle_{this, "Toggle"};
  ScriptOutput on_{this, "On"};
  ScriptOutput off_{this, "Off"};
};

class MultiToggleNode final : public ScriptNode {
  void Trigger(Flow flow) { outputs_.At(current_.Value).Call(flow); }
  void Increment(Flow flow) { Step(1, flow); }
  void Decrement(Flow flow) { Step(outputs_.GetCount() - 1, flow); }

  void Step(int places, Flow flow) {
    current_.Value = (current_.Value + places) % outputs_.GetCount();
    Trigger(flow);
  }

  ScriptInput<&MultiToggleNode::Trigger> trigger_{this, "Trigger"};
  ScriptInput<&MultiToggleNode::Increment> increment_{this, "+"};
  ScriptInput<&MultiToggleNode::Decrement> decrement_{this, "-"};
  PortList<ScriptOutput> outputs_{this, "", 4};
  StoredOutput<int32_t> current_{this, "Current"};
};

class RandomPortNode final : public ScriptNode {
  void Trigger(Flow flow) {
    outputs_.At(GetScript().GetRand().Range(0, outputs_.GetCount())).Call(flow);
  }

  ScriptInput<&RandomPortNode::Trigger> trigger_{this, "Trigger"};
  PortList<ScriptOutput> outputs_{this, "", 4};
};

}  // namespace

void AddSwitchNodes(NodeTypes& types) {
  types.Add<SwitchBoolNode>("Pellix.Script.Nodes.Utilities.Switches.SwitchBoolNode");
  types.Add<SwitchComparisonNode>("Pellix.Script.Nodes.Utilities.Switches.SwitchComparisonNode");
  types.Add<SwitchIntNode>("Pellix.Script.Nodes.Utilities.Switches.SwitchIntNode");
  types.Add<SwitchStringNode>("Pellix.Script.Nodes.Utilities.Switches.SwitchStringNode");
  types.Add<AndMergeNode>("Pellix.Script.Nodes.Utilities.Merges.ANDMergeNode");
  types.Add<OrMergeNode>("Pellix.Script.Nodes.Utilities.Merges.ORMergeNode");
  types.Add<ToggleNode>("Pellix.Script.Nodes.Utilities.Toggles.ToggleNode");
  types.Add<MultiToggleNode>("Pellix.Script.Nodes.Utilities.Toggles.MultiToggleNode");
  types.Add<RandomPortNode>("Pellix.Script.Nodes.Utilities.Random.RandomPortNode");
}

}  // namespace Pellix
