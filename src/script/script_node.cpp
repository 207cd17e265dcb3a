/*
 * Implements what nodes have in common: port lookup, failure handling and walks along connections
 * to the nodes behind them. Outside callers run a node's code through `Protect`, which hands
 * exceptions to `OnException` and from there to `Fail`. Both graph walks use flags in the nodes to
 * cope with loops.
 */
#include "script/script_node.h"

#include <algorithm>

#include "core/host/service.h"
#include "core/logging/debug.h"
#include "script/port_list.h"
#include "script/script.h"

namespace Pellix {

/// "FlipFlopNode" gives "Flip Flop Node".
static std::string SplitCamelCase(std::string_view name) {
  const auto is_upper = [](char c) { return c >= 'A' && c <= 'Z'; };
  const auto is_lower = [](char c) { return c >= 'a' && c <= 'z'; };
  std::string text;
  for (size_t i = 0; i < name.size(); i++) {
    // Only a change from lower to upper case splits, so runs of capitals stay together: "OnUINode"
    // gives "On UINode".
    if (i > 0 && is_upper(name[i]) && is_lower(name[i - 1])) text += ' ';
    text += name[i];
  }
  return text;
}

std::string ScriptNode::GetName() const {
  const GenericName generic(type_name_);
  const std::string_view name = generic.Argument.empty() ? generic.Outer : generic.Argument;
  // Without a dot, `rfind` gives `npos`, and adding 1 wraps to 0, which keeps the whole name.
  return SplitCamelCase(name.substr(name.rfind('.') + 1));
}

Port* ScriptNode::FindPort(bool is_input, auto&& is_wanted) const {
  const auto found = std::ranges::find_if(
      ports_, [&](const Port* port) { return port->IsInput() == is_input && is_wanted(*port); });
  return found == ports_.end() ? nullptr : *found;
}

Port* ScriptNode::FindInput(std::string_view id) const {
  return FindPort(true, [&](const Port& port) { return port.GetId() == id; });
}
Port* ScriptNode::FindOutput(std::string_view id) const {
  return FindPort(false, [&](const Port& port) { return port.GetId() == id; });
}
Port* ScriptNode::GetFirstInputOfType(const ValueType& type) const {
  return FindPort(true, [&](const Port& port) { return port.GetType().Accepts(type); });
}
Port* ScriptNode::GetFirstOutputOfType(const ValueType& type) const {
  // The reverse of the input case: here the given type must accept what the port provides.
  return FindPort(false, [&](const Port& port) { return type.Accepts(port.GetType()); });
}

bool ScriptNode::IsMute() const { return is_for_player_ && !Service::GetSim().IsClient(); }

void ScriptNode::PassOn(Flow flow) {
  // A muted node does nothing itself but lets the flow continue through its first flow output.
  // Without such an output, the flow ends here.
  Port* out = GetFirstOutputOfType(ValueType::Of<Flow>());
  if (out) static_cast<ScriptOutput*>(out)->Call(flow);
}

bool ScriptNode::SetPortCount(PortFamily family, int count) {
  bool is_known = false;
  for (PortListBase* list = port_lists_; list; list = list->next_) {
    // A count above the maximum leaves the lists unchanged, and the result is then false.
    if (list->family_ != family || count > PortListBase::MAX_COUNT) continue;
    list->SetCount(count);
    is_known = true;
  }
  return is_known;
}

bool ScriptNode::SetComparisonOutputs(std::span<const std::string_view>) { return false; }

void ScriptNode::Fail(std::string_view error) {
  has_failed_ = true;
  Debug::LogErrorFormat("<b>Flow Execution Error:</b> '{0}' in script {1} - '{2}'", GetName(),
                        script_->GetName(), error);
}

// Must be called inside a catch block, as `Protect` does, because the bare `throw` passes on the
// exception being handled.
void ScriptNode::OnException(const std::exception& exception) {
  // After this exception, the simulations cannot go on.
  if (dynamic_cast<const LoggedException*>(&exception)) throw;
  Fail(exception.what());
}

void ScriptNode::AppendReachable(std::vector<ScriptNode*>& reached) {
  // An explicit stack, so that a long chain of nodes can't exhaust the call stack.
  std::vector<ScriptNode*> next = {this};
  while (!next.empty()) {
    ScriptNode& node = *next.back();
    next.pop_back();
    // A node may be pushed several times but is appended once, which also ends loops. The flag
    // stays set afterwards.
    if (std::exchange(node.is_reached_, true)) continue;
    reached.push_back(&node);
    // Pushed in reverse, so that the first connection is popped and followed first.
    for (size_t i = node.connections_.size(); i-- > 0;) {
      next.push_back(&node.connections_[i]->Target->GetNode());
    }
  }
}

void ScriptNode::CancelDependents(bool cancel) {
  const NestedCall call(NestedCall::Flow, *this);
  // Ends the walk where a path returns to a node that it already contains.
  if (is_on_path_ || script_->IsEndless() || !call.IsAllowed()) return;
  is_on_path_ = true;
  for (const Connection* connection : connections_) {
    ScriptNode& target = connection->Target->GetNode();
    target.CancelDependents(cancel);
    if (!target.IsMute()) target.Protect([&] { target.OnCancel(cancel); });
  }
  // Cleared on the way out, so that other paths can pass through. If A leads to B and C, and both
  // lead to D, then D is cancelled twice: D, B, D, C.
  is_on_path_ = false;
}

void ScriptNode::OnCancel(bool) {
  // Logged once in each run of the script: one cancellation may reach this node by a million paths.
  if (std::exchange(has_refused_cancel_, true)) return;
  Debug::LogWarningFormat("Node does not support cancel: {0}. In script: {1}", GetName(),
                          script_->GetName());
}

}  // namespace Pellix
