// Nodes that make a list, run a flow for each element, or select one of several values.

#include "script/nodes/generic/generic_nodes.h"
#include "script/nodes/node_kit.h"
#include "ui/framework/element.h"
#include "ui/framework/mapped_elements.h"

namespace Pellix {

namespace {

/// Makes a list of its inputs, a new one at each read.
template <class T>
class ListValueNode final : public ScriptNode {
  ListValue<T> GetList() {
    ListValue<T> list = last_.Take();
    // The ports are read in order, so "Value 1" becomes element 0. A port that is not set still
    // adds its default: 5, unset and 7 give [5, 0, 7].
    for (const ValueInput<T>& value : values_) list->push_back(value.GetValue());
    return list;
  }

  Kept<ListValue<T>> last_;
  // There is one port unless the script gives a count, as in "IntListValueNode(3)".
  PortList<ValueInput<T>> values_{this, "Value ", 1};
  ValueOutput<&ListValueNode::GetList> list_{this, "list"};
};

/// Runs a flow for each element of a list.
template <class T>
class IterateNode final : public ScriptNode {
  // The element is stored before "Out" is called, so that nodes in that flow can read it. A null
  // list is treated like an empty one and leads straight to "OnFinish".
  void Trigger(Flow flow) {
    // Without this, a break in an earlier run would end the new one before its first element.
    is_broken_ = false;
    if (const ListValue<T> list = elements_.GetValue()) {
      // The count is taken once, so elements that the flow adds to the list are not visited.
      const size_t count = list->size();
      for (size_t i = 0; i < count && !is_broken_; i++) {
        element_.Value = static_cast<T>(list->at(i));
        out_.Call(flow);
      }
    }
    on_finish_.Call(flow);
  }
  // Only sets a flag that the loop checks before the next element. The flow for the current
  // element still runs to its end, and "OnFinish" fires afterwards.
  void Break(Flow) { is_broken_ = true; }
  // Until this runs, the element keeps the value visited last, even after the iteration has ended.
  bool Renew() override {
    element_.Value = {};
    return true;
  }

  bool is_broken_ = false;
  ScriptInput<&IterateNode::Trigger> trigger_{this, "Trigger"};
  ScriptInput<&IterateNode::Break> break_{this, "Break"};
  ValueInput<ListValue<T>> elements_{this, "Elements"};
  StoredOutput<T> element_{this, "Element"};
  ScriptOutput out_{this, "Out"};
  ScriptOutput on_finish_{this, "OnFinish"};
};

/// Gives the first value whose condition holds.
template <class T>
class SelectionNode final : public ScriptNode {
  // Conditions are read in order up to the first that holds, and then only the value with the same
  // number. If conditions 2 and 3 hold, the result is "Value 2". If none holds, it is the default
  // of the type, such as 0 or a null entity.
  T GetSelectedValue() {
    for (int i = 0; i < conditions_.GetCount(); i++) {
      if (conditions_.At(i).GetValue()) return values_.At(i).GetValue();
    }
    return T();
  }

  // Both lists must have the same number of ports, as a condition's index is also used for its
  // value.
  PortList<ValueInput<T>> values_{this, "Value ", 2};
  PortList<ValueInput<bool>> conditions_{this, "Condition ", 2};
  ValueOutput<&SelectionNode::GetSelectedValue> selected_value_{this, "Selected Value"};
};

}  // namespace

// Scripts refer to these names and not to the C++ types, so a renamed entry breaks the scripts
// that use it.
void AddListNodes(NodeTypes& types) {
  types.Add<ListValueNode<bool>>("Pellix.Script.Nodes.Values.Lists.BoolListValueNode");
  types.Add<ListValueNode<int32_t>>("Pellix.Script.Nodes.Values.Lists.IntListValueNode");
  types.Add<ListValueNode<float>>("Pellix.Script.Nodes.Values.Lists.FloatListValueNode");
  types.Add<ListValueNode<TextValue>>("Pellix.Script.Nodes.Values.Lists.StringListValueNode");
  types.Add<ListValueNode<Vector3>>("Pellix.Script.Nodes.Values.Lists.VectorListValueNode");
  types.Add<ListValueNode<Entity*>>("Pellix.Script.Nodes.Values.Lists.EntityListValueNode");

  types.Add<IterateNode<bool>>("Pellix.Script.Nodes.Utilities.Iteration.IterateOverBoolsNode");
  types.Add<IterateNode<int32_t>>("Pellix.Script.Nodes.Utilities.Iteration.IterateOverIntsNode");
  types.Add<IterateNode<float>>("Pellix.Script.Nodes.Utilities.Iteration.IterateOverFloatsNode");
  types.Add<IterateNode<TextValue>>(
      "Pellix.Script.Nodes.Utilities.Iteration.IterateOverStringsNode");
  types.Add<IterateNode<Entity*>>(
      "Pellix.Script.Nodes.Utilities.Iteration.IterateOverEntitiesNode");
  // Elements are held by reference, so one that is destroyed later reads as null.
  types.Add<IterateNode<Ref<IElement>>>(
      "Pellix.Script.Nodes.Utilities.Iteration.IterateOverUIElements");
  types.Add<IterateNode<Ref<MappedElements>>>(
      "Pellix.Script.Nodes.Utilities.Iteration.IterateOverUISubScreens");

  types.Add<SelectionNode<bool>>("Pellix.Script.Nodes.Utilities.Selection.BoolSelectionNode");
  types.Add<SelectionNode<int32_t>>("Pellix.Script.Nodes.Utilities.Selection.IntSelectionNode");
  types.Add<SelectionNode<float>>("Pellix.Script.Nodes.Utilities.Selection.FloatSelectionNode");
  types.Add<SelectionNode<TextValue>>(
      "Pellix.Script.Nodes.Utilities.Selection.StringSelectionNode");
  types.Add<SelectionNode<Vector3>>("Pellix.Script.Nodes.Utilities.Selection.Vector3SelectionNode");
  types.Add<SelectionNode<Entity*>>("Pellix.Script.Nodes.Utilities.Selection.EntitySelectionNode");
}

}  // namespace Pellix
