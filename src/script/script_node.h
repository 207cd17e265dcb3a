#pragma once

#include <exception>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "script/port.h"

namespace Pellix {

class PortListBase;
class Script;
class ScriptTimerBase;
struct Connection;

/// A node may have two kinds of `PortList` whose length the script's author chooses. The node
/// itself sets the length of lists without a family.
enum class PortFamily { Primary, Secondary, None };

/// One step of a script, or a value that other nodes read. See nodes/README.md for how to add one.
class ScriptNode {
 public:
  ScriptNode() { ports_.reserve(8); }
  ScriptNode(const ScriptNode&) = delete;
  ScriptNode& operator=(const ScriptNode&) = delete;
  virtual ~ScriptNode() = default;

  /// The script that the node belongs to. Available in all hooks, but not in the constructor.
  Script& GetScript() const { return *script_; }
  /// Unique in its script, and the same on all peers of a match.
  int32_t GetId() const { return id_; }
  /// The node's name in the log: "Flip Flop Node".
  virtual std::string GetName() const;
  /// The name of the node's type in content.
  std::string_view GetTypeName() const { return type_name_; }

  std::span<Port* const> GetPorts() const { return ports_; }
  /// Null if there is none.
  Port* FindInput(std::string_view id) const;
  Port* FindOutput(std::string_view id) const;
  // The first input that takes this type without conversion, and the first output that gives it.
  Port* GetFirstInputOfType(const ValueType& type) const;
  Port* GetFirstOutputOfType(const ValueType& type) const;

  // A script's settings for its nodes. False if the node doesn't support the setting.

  bool SetPortCount(PortFamily family, int count);
  virtual bool SetComparisonOutputs(std::span<const std::string_view> texts);

  /// Marks the node as failed, until its script stops, and logs why.
  void Fail(std::string_view error);
  bool HasFailed() const { return has_failed_; }
  /// Runs code of the node for an outside caller. An exception marks the node as failed and isn't
  /// passed on, unless it is a `LoggedException`.
  template <class Code>
  void Protect(Code&& code) {
    try {
      code();
    } catch (const std::exception& exception) {
      OnException(exception);
    }
  }

  /// Calls `OnCancel` of the nodes behind this one, once for each path to them. On each path, the
  /// last node comes first.
  void CancelDependents(bool cancel);

 protected:
  friend class Script;
  friend class ScriptReader;

  // Hooks. Except for `OnCancel`, the script calls each for its nodes in turn.

  /// Called before the first start, to begin loading assets; all inputs can be read.
  virtual void Preload() {}
  /// Called first, also when a paused script resumes. At a start, nothing is connected yet.
  virtual void OnGraphStarting() {}
  /// Called on a start, not on a resume, when everything is connected: the time to subscribe to
  /// events.
  virtual void OnGraphPreStarted() {}
  /// Called right after `OnGraphPreStarted` of all nodes: the time to begin flows.
  virtual void OnGraphStarted() {}
  virtual void OnGraphPaused() {}
  /// Called when the script stops. Unless it is aborted, a last flow is possible.
  virtual void OnGraphStopped() {}
  /// Called after the last stop, before the script is destroyed or reused. Releases everything that
  /// was kept between starts.
  virtual void OnCleanup() {}

  /// Resets the node to its initial state, so that its script can be reused. False if it can't;
  /// then a new script is built.
  virtual bool Renew() { return false; }

  /// Called when an earlier node cancels the nodes behind it or, with `cancel` false, enables them
  /// again. By default logs that the node can't be cancelled.
  virtual void OnCancel(bool cancel);

 private:
  friend class NodeTypes;
  friend class Port;
  friend class ScriptOutput;
  friend class PortListBase;
  friend class ScriptTimerBase;

  /// Whether the node is `NodeTypes::ForPlayer`, and this is the server's simulation.
  bool IsMute() const;
  void PassOn(Flow flow);
  void AddPort(Port& port) { ports_.push_back(&port); }
  Port* FindPort(bool is_input, auto&& is_wanted) const;
  void OnException(const std::exception& exception);
  /// Appends this node and all nodes behind it, depth first, except those that have already been
  /// reached.
  void AppendReachable(std::vector<ScriptNode*>& reached);

  Script* script_ = nullptr;
  std::string_view type_name_;
  int32_t id_ = 0;
  bool is_for_player_ = false;
  bool has_failed_ = false;
  bool has_refused_cancel_ = false;
  bool is_reached_ = false;  // By `AppendReachable`.
  bool is_on_path_ = false;  // On the path of the present `CancelDependents`.
  std::vector<Port*> ports_;
  std::vector<Connection*> connections_;  // From this node's outputs.
  PortListBase* port_lists_ = nullptr;
  ScriptTimerBase* timers_ = nullptr;
};

// Defined in this header, so that a step from node to node is a single call.
inline void ScriptOutput::Call(Flow flow) {
  ScriptInputBase* target = target_;
  if (!target) return;
  ScriptNode& node = target->GetNode();
  const NestedCall call(NestedCall::Flow, node);
  if (!call.IsAllowed()) return;
  flow.Ticks++;
  flow.Input = target;
  if (node.is_for_player_ && node.IsMute()) return node.PassOn(flow);
  node.Protect([&] { target->handler_(node, flow); });
}

}  // namespace Pellix
