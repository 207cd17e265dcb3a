/*
 * Registers ports with their node, blames a failed read on the node that supplies the value, and
 * gives an unconnected SelfInput the script's entity instead of a constant.
 */
#include "script/port.h"

#include "script/script.h"
#include "script/script_node.h"

namespace Pellix {

Port::Port(ScriptNode* node, std::string_view id, Kind kind, const ValueType& type)
    : node_(node), id_(id), type_(&type), kind_(kind) {
  node->AddPort(*this);
}

void ValueInputBase::Fail(const ValueOutputBase& source, const std::exception& exception) {
  source.GetNode().Fail(exception.what());
}

Entity* SelfInput::GetValue() const {
  const ValueOutputBase* source = source_;
  return source ? Read(*source) : GetNode().GetScript().GetEntity();
}

}  // namespace Pellix
