/*
 * Keeps a table from content names to functions that make nodes. The first call of Get fills it
 * through the groups' lists, which end in AddMaker. Create looks a name up, makes a fresh node and
 * stamps it with the table's key and the player flag.
 */
#include "script/nodes/node_types.h"

#include <cassert>

#include "platform/text/format.h"
#include "script/nodes/all_nodes.h"
#include "script/nodes/function_node.h"
#include "script/script_node.h"

namespace Pellix {

NodeTypes& NodeTypes::Get() {
  static NodeTypes types;
  if (types.makers_.empty()) Vantor::AddAllNodes(types);
  return types;
}

void NodeTypes::AddMaker(std::string_view name, Maker maker, bool is_for_player) {
  // Registers the types of the ports, since content names them, too.
  const std::unique_ptr<ScriptNode> sample = maker();
  for (const Port* port : sample->GetPorts()) ValueType::Register(port->GetType());
  Entry entry{std::move(maker), is_for_player || are_for_player_};
  // With a duplicate name, emplace leaves the first entry in place.
  [[maybe_unused]] const bool is_new = makers_.emplace(name, std::move(entry)).second;
  assert(is_new && "two kinds of nodes have one name");
}

void NodeTypes::AddFunctions(std::string_view name_format,
                             std::span<const NodeFunction> functions) {
  for (const NodeFunction& function : functions) {
    AddMaker(Format(name_format, function.Name), function.Make, function.IsForPlayer);
  }
}

std::unique_ptr<ScriptNode> NodeTypes::Create(std::string_view name) const {
  auto found = makers_.find(name);
  if (found == makers_.end()) {
    // Generic nodes are registered without the namespace of their outer name.
    const GenericName generic(name);
    // An outer name "A.B.Pick" becomes "Pick". Without a dot, npos + 1 wraps to 0 and the whole
    // name stays.
    const std::string_view outer = generic.Outer.substr(generic.Outer.rfind('.') + 1);
    found = makers_.find(Format("{0}<{1}>", outer, generic.Argument));
  }
  if (found == makers_.end()) return nullptr;
  std::unique_ptr<ScriptNode> node = found->second.Make();
  // This is the registered spelling, which may differ from the one asked for.
  node->type_name_ = found->first;
  node->is_for_player_ = found->second.IsForPlayer;
  return node;
}

}  // namespace Pellix
