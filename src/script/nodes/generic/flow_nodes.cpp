// Nodes that decide where control goes next.

#include <utility>

#include "script/nodes/generic/generic_nodes.h"
#include "script/nodes/node_kit.h"

namespace Pellix {

namespace {

// Hands control on unchanged. Its empty OnCancel means that cancelling does not interrupt the path
// through it.
class PassthroughNode final : public ScriptNode {
  void OnCancel(bool) override {}

  void Pass(Flow flow) { out_.Call(flow); }

  ScriptOutput out_{this, "Out"};
  ScriptInput<&PassthroughNode::Pass> in_{this, "In"};
};

/// Lets control through once, and once more after each "Reset".
class DoOnceNode final : public ScriptNode {
  void Trigger(Flow flow) {
    // The flag is set before the call, so a flow that leads back to "Trigger" is stopped here and
    // cannot loop.
    if (!std::exchange(has_been_triggered_, true)) out_.Call(flow);
  }
  // Only rearms the node: control does not continue from "Reset", and "Out" waits for the next
  // trigger.
  void Reset(Flow) { has_been_triggered_ = false; }

  bool has_been_triggered_ = false;
  ScriptInput<&DoOnceNode::Trigger> trigger_{this, "Trigger"};
  ScriptInput<&DoOnceNode::Reset> reset_{this, "Reset"};
  ScriptOutput out_{this, "Out"};
};

/// Counts its triggers since the last "Reset".
class CounterNode final : public ScriptNode {
  void Trigger(Flow flow) {
    // Counted before the call, so the flow from the first trigger already reads 1.
    count_.Value++;
    out_.Call(flow);
  }
  void Reset(Flow) { count_.Value = 0; }

  ScriptInput<&CounterNode::Trigger> trigger_{this, "Trigger"};
  ScriptInput<&CounterNode::Reset> reset_{this, "Reset"};
  ScriptOutput out_{this, "Out"};
  StoredOutput<int32_t> count_{this, "Count"};
};

/// Sends control to its two outputs by turns.
class FlipFlopNode final : public ScriptNode {
 public:
  // Makes the first trigger go to "Flip".
  FlipFlopNode() { is_flip_.Value = true; }

 private:
  void Trigger(Flow flow) {
    (is_flip_.Value ? flip_ : flop_).Call(flow);
    // Changed after the call, so nodes in the flow read the side that is in use: true during
    // "Flip", false during "Flop".
    is_flip_.Value = !is_flip_.Value;
  }

  ScriptInput<&FlipFlopNode::Trigger> trigger_{this, "Trigger"};
  ScriptOutput flip_{this, "Flip"};
  ScriptOutput flop_{this, "Flop"};
  StoredOutput<bool> is_flip_{this, "Is Flip"};
};

/// Each trigger sends control to the next output, and after the last one to the first.
class SequenceNode final : public ScriptNode {
  void Trigger(Flow flow) {
    // The index moves on only after the call, so "Index" names the current output while its flow
    // runs.
    outputs_.At(index_.Value).Call(flow);
    // With four outputs the index runs 0, 1, 2, 3 and then 0 again. The list must not be empty, as
    // the count is the divisor.
    index_.Value = (index_.Value + 1) % outputs_.GetCount();
  }
  // The next trigger uses the first output again. No flow leaves the node from here.
  void Reset(Flow) { index_.Value = 0; }

  ScriptInput<&SequenceNode::Trigger> trigger_{this, "Trigger"};
  ScriptInput<&SequenceNode::Reset> reset_{this, "Reset"};
  PortList<ScriptOutput> outputs_{this, "", 4};
  StoredOutput<int32_t> index_{this, "Index"};
};

/// Sends control to all outputs, one after the other.
class SplitNode final : public ScriptNode {
  void OnCancel(bool) override {}

  void Trigger(Flow flow) {
    // Outputs are called in list order, each with the same incoming flow, so earlier ports get
    // control first.
    for (ScriptOutput& output : outputs_) output.Call(flow);
  }

  ScriptInput<&SplitNode::Trigger> trigger_{this, "Trigger"};
  PortList<ScriptOutput> outputs_{this, "", 4};
};

// Ends the whole script, with "Success" read at that moment as its result. It has no flow output
// because nothing is meant to follow.
class FinishNode final : public ScriptNode {
  void Finish(Flow) { GetScript().Stop(success_.GetValue()); }

  ValueInput<bool> success_{this, "Success"};
  ScriptInput<&FinishNode::Finish> finish_{this, "Finish"};
};

// Compares identity, not content: two different entities with equal data count as different, and
// two empty inputs count as equal.
class EntityComparisonNode final : public ScriptNode {
  void Trigger(Flow flow) {
    (entity1_.GetValue() == entity2_.GetValue() ? equal_ : not_equal_).Call(flow);
  }

  ScriptInput<&EntityComparisonNode::Trigger> trigger_{this, "Trigger"};
  ValueInput<Entity*> entity1_{this, "Entity 1"};
  ValueInput<Entity*> entity2_{this, "Entity 2"};
  ScriptOutput equal_{this, "=="};
  ScriptOutput not_equal_{this, "!="};
};

// Splits the flow on whether the input gives an entity at the time of the trigger; null leads to
// "Entity Does Not Exist".
class EntityExistsFlowNode final : public ScriptNode {
  void Trigger(Flow flow) { (entity_.GetValue() ? exists_ : not_exists_).Call(flow); }

  ScriptInput<&EntityExistsFlowNode::Trigger> trigger_{this, "Trigger"};
  ValueInput<Entity*> entity_{this, "Entity"};
  ScriptOutput exists_{this, "Entity Exists"};
  ScriptOutput not_exists_{this, "Entity Does Not Exist"};
};

}  // namespace

// The order of these calls differs from that of the classes above. The registered names also sort
// the nodes into the groups Flows, Filters and Entities, which the C++ classes do not show.
void AddFlowNodes(NodeTypes& types) {
  types.Add<SequenceNode>("Pellix.Script.Nodes.Utilities.Flows.SequenceNode");
  types.Add<SplitNode>("Pellix.Script.Nodes.Utilities.Flows.SplitNode");
  types.Add<CounterNode>("Pellix.Script.Nodes.Utilities.Flows.CounterNode");
  types.Add<FinishNode>("Pellix.Script.Nodes.Utilities.Flows.FinishNode");
  types.Add<FlipFlopNode>("Pellix.Script.Nodes.Utilities.Flows.FlipFlopNode");
  types.Add<PassthroughNode>("Pellix.Script.Nodes.Utilities.Flows.PassthroughNode");
  types.Add<DoOnceNode>("Pellix.Script.Nodes.Utilities.Filters.DoOnceNode");
  types.Add<EntityComparisonNode>("Pellix.Script.Nodes.Utilities.Entities.EntityComparisonNode");
  types.Add<EntityExistsFlowNode>("Pellix.Script.Nodes.Utilities.Entities.EntityExistsFlowNode");
}

}  // namespace Pellix
