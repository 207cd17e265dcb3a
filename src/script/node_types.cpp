/*
 * Maps names to makers and creates nodes from them. The table is filled on first access, and each
 * added maker runs once at once, so that the port types of its sample node get registered.
 */
#include "script/node_types.h"

#include <cassert>

#include "platform/text/format.h"
#include "script/function_node.h"
#include "script/nodes/all_nodes.h"
#include "script/script_node.h"

namespace Pellix {

NodeTypes& NodeTypes::Get() {
  static NodeTypes types;
  if (types.makers_.empty()) Vantor::AddAllNodes(types);
  return types;
}

void NodeTypes::AddMaker(std::string_view name, Maker maker) {
  // Content names the types of ports too.
  const std::unique_ptr<ScriptNode> sample = maker();
  for (const Port* port : sample->GetPorts()) ValueType::Register(port->GetType());
  [[maybe_unused]] const bool is_new = makers_.emplace(name, std::move(maker)).second;
  assert(is_new && "two kinds of nodes have one name");
}

void NodeTypes::AddFunctions(std::string_view name_format,
                             std::span<const NodeFunction> functions) {
  for (const NodeFunction& function : functions) {
    AddMaker(Format(name_format, function.Name), function.Make);
  }
}

std::unique_ptr<ScriptNode> NodeTypes::Create(std::string_view name) const {
  auto found = makers_.find(name);
  if (found == makers_.end()) {
    // The exact name is tried first; then the name is rebuilt as Outer<Argument>, the spelling
    // under which generic nodes are found.
    const GenericName generic(name);
    found = makers_.find(Format("{0}<{1}>", generic.Outer, generic.Argument));
  }
  if (found == makers_.end()) return nullptr;
  std::unique_ptr<ScriptNode> node = found->second();
  // Stores the registered spelling, which can differ from the requested name.
  node->type_name_ = found->first;
  return node;
}

}  // namespace Pellix
