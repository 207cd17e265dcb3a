// The variables of scripts. They keep their values when the script restarts.

#include "platform/text/format.h"
#include "script/nodes/generic/generic_nodes.h"
#include "script/nodes/generic/register_node.h"
#include "script/nodes/node_kit.h"
#include "ui/framework/element.h"

namespace Pellix {

namespace {

/// Keeps the list itself, no copy.
template <class T>
class ListRegisterNode final : public ScriptNode {
 public:
  ListRegisterNode() { list_.Value = ListValue<T>::Create(); }

  std::string GetName() const override {
    return Format("<color=#00ffff>{0}</color>", ScriptNode::GetName());
  }

 private:
  void Save(Flow) { list_.Value = input_.GetValue(); }

  ScriptInput<&ListRegisterNode::Save> save_{this, "Save"};
  ValueInput<ListValue<T>> input_{this, "Input"};
  StoredOutput<ListValue<T>> list_{this, "List"};
};

}  // namespace

void AddRegisterNodes(NodeTypes& types) {
  types.Add<RegisterNode<bool>>("Pellix.Script.Nodes.Registers.BoolRegisterNode");
  types.Add<RegisterNode<int32_t>>("Pellix.Script.Nodes.Registers.IntRegisterNode");
  types.Add<RegisterNode<float>>("Pellix.Script.Nodes.Registers.FloatRegisterNode");
  types.Add<RegisterNode<TextValue>>("Pellix.Script.Nodes.Registers.StringRegisterNode");
  types.Add<RegisterNode<Vector3>>("Pellix.Script.Nodes.Registers.VectorRegisterNode");
  types.Add<RegisterNode<Ref<IElement>>>("Pellix.Script.Nodes.Registers.UIElementRegisterNode");

  types.Add<ListRegisterNode<bool>>("Pellix.Script.Nodes.Registers.Lists.BoolListRegisterNode");
  types.Add<ListRegisterNode<int32_t>>("Pellix.Script.Nodes.Registers.Lists.IntListRegisterNode");
  types.Add<ListRegisterNode<float>>("Pellix.Script.Nodes.Registers.Lists.FloatListRegisterNode");
  types.Add<ListRegisterNode<TextValue>>(
      "Pellix.Script.Nodes.Registers.Lists.StringListRegisterNode");
  types.Add<ListRegisterNode<Vector3>>(
      "Pellix.Script.Nodes.Registers.Lists.VectorListRegisterNode");
  types.Add<ListRegisterNode<Entity*>>(
      "Pellix.Script.Nodes.Registers.Lists.EntityListRegisterNode");
}

}  // namespace Pellix
