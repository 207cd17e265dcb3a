/*
 * Links each port list into its node's chain, makes the ids of its ports, and removes ports from
 * the node before the list destroys them.
 */
#include "script/port_list.h"

#include <string>
#include <unordered_set>

#include "platform/system/exception.h"
#include "platform/text/format.h"

namespace Pellix {

PortListBase::PortListBase(ScriptNode* node, std::string_view prefix, PortFamily family)
    : node_(node), prefix_(prefix), family_(family), next_(node->port_lists_) {
  node->port_lists_ = this;
}

std::string_view PortListBase::GetPortId(int index) const {
  // Ports only refer to their ids, which thousands of ports share.
  static std::unordered_set<std::string> ids;
  const int number = prefix_.empty() ? index : index + 1;
  // Index 0 becomes "0" without a prefix and "Value 1" with the prefix "Value ". Elements of the
  // set keep their address when it grows, so earlier views stay valid.
  return *ids.insert(std::string(prefix_) + std::to_string(number)).first;
}

void PortListBase::ThrowMissing(int index) {
  throw ArgumentException(Format("There is no port {0}", index));
}

void PortListBase::Forget(const Port& port) { std::erase(node_->ports_, &port); }

}  // namespace Pellix
