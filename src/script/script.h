#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/events/event_manager.h"
#include "entities/entity.h"
#include "platform/text/enum_table.h"
#include "script/any_value.h"
#include "script/blackboard.h"

namespace Pellix {

class ContentDatabase;
class Port;
class ScriptNode;
class SimRand;
struct ScriptSimManager;

/// From an output port to an input port.
struct Connection {
  Port* Source;
  Port* Target;
  bool IsDisabled = false;  // Kept in the script, but carries no flow or value.
};

/// What code that starts a script can pass to the script's nodes.
struct ScriptLaunchParameters {
  std::shared_ptr<SimRand> Rng = {};  // Null for the simulation's own.
  AnyValue Param = {};
};

/// Events that the program sends to a single script; see `OnInternalEventNode`.
PELLIX_ENUM(InternalScriptEventId, NoOp, BuffApplied, BuffProcced, Count);

/// A graph of nodes. Events, timers and the script's own start or stop begin flows, which run from
/// node to node at once, until they end or wait for something.
///
/// Nodes may do anything to their own script, even release it: `ScriptManager` keeps the memory
/// until the next frame.
class Script final : public std::enable_shared_from_this<Script> {
 public:
  using FinishCallback = std::function<void(bool success)>;

  static std::shared_ptr<Script> Create() { return Share(std::unique_ptr<Script>(new Script)); }
  /// Makes a new or reused script shared. When nobody uses it any more, `ScriptManager` gets it.
  static std::shared_ptr<Script> Share(std::unique_ptr<Script> script);
  Script(const Script&) = delete;
  Script& operator=(const Script&) = delete;
  ~Script();

  // Construction. Nodes and connections stay until the script is destroyed.

  /// Fills an empty script with its content, and logs errors. False if `database` is null, or if an
  /// error ends the building; what was built before still works.
  [[nodiscard]] bool Deserialize(const ContentDatabase* database, std::string_view script_id);
  ScriptNode& AddNode(std::unique_ptr<ScriptNode> node, int32_t id);
  /// Empty on success, else the reason why the ports cannot be connected.
  std::string Connect(Port* source, Port* target);

  // Life cycle. A start, pause or stop that makes no sense at the time is ignored.

  /// Starts the script, or resumes a paused one. `callback` is called when the script stops. It
  /// replaces earlier callbacks, but is added to them if the script is already running.
  void StartGraph(Entity* entity, FinishCallback callback = {});
  void Stop(bool success);
  /// Stops the script without a last flow, and without its callbacks.
  void Abort();
  /// Events still reach a paused script; its timers stand still.
  void Pause();
  /// To be called after the last stop, before the script is released. Only the first call counts.
  void Cleanup();
  /// Lets the nodes load their assets. To be called before the first start.
  void Preload();
  /// Resets the script to its state before the first start. False if a node can't be reset, or if
  /// the script is running, `IsEndless` or not cleaned up.
  bool Renew();

  bool IsRunning() const { return is_running_; }
  bool IsPaused() const { return is_paused_; }
  /// Also true while the script is paused or stopping.
  bool HasStarted() const { return has_started_; }

  const std::string& GetName() const { return name_; }
  /// The entity that the script was started for; null if there is none or it was destroyed.
  Entity* GetEntity() const { return entity_.Get(); }
  const std::vector<std::unique_ptr<ScriptNode>>& GetNodes() const { return nodes_; }
  /// The first connection that begins or ends at the port, or null.
  const Connection* FindConnection(const Port& port) const;

  // For the nodes of the script

  Blackboard& GetBlackboard() { return blackboard_; }
  void SetLaunchParameters(const ScriptLaunchParameters& parameters) { parameters_ = parameters; }
  const AnyValue& GetParam() const { return parameters_.Param; }
  /// The random generator of the launch parameters, or else that of the current simulation.
  SimRand& GetRand() const;
  /// The random generator of the launch parameters; null if they have none.
  const std::shared_ptr<SimRand>& GetLaunchRand() const { return parameters_.Rng; }
  EventManager& GetInternalEvents() { return internal_events_; }

  /// Called when the script calls itself endlessly, through `node`. Disables the script at once and
  /// stops it in the next step.
  void EndEndless(const ScriptNode& node);
  /// Whether the script is disabled for calling itself endlessly, but not stopped yet.
  bool IsEndless() const { return is_endless_; }

 private:
  friend class ScriptReader;

  Script();

  void Join(Port& source, Port& target, bool is_disabled);
  void SetRunning(bool is_running);
  void BindPorts();
  void UnbindPorts();
  void CallNodes(void (ScriptNode::*hook)());
  void VisitTimers(auto&& visit);

  std::string name_;
  // Declared before the nodes, so destroyed after them: nodes may still be registered here.
  EventManager internal_events_;
  Blackboard blackboard_;
  ScriptLaunchParameters parameters_;
  std::deque<Connection> connections_;
  std::vector<std::unique_ptr<ScriptNode>> nodes_;

  EntityHandle entity_;
  std::vector<FinishCallback> on_finish_;
  Ref<ScriptSimManager> running_in_;
  bool is_running_ = false;
  bool is_paused_ = false;
  bool has_started_ = false;
  bool is_endless_ = false;
  bool is_cleaned_up_ = false;
};

}  // namespace Pellix
