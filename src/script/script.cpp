/*
 * Owns a graph of nodes and the connections between their ports, and drives it through start,
 * pause, stop and reuse. Connect checks and stores a connection, but flows and values pass through
 * it only between BindPorts and UnbindPorts; StartGraph and Preload do the binding. The state lies
 * in has_started_, is_running_ and is_paused_, while is_endless_ blocks new bindings after a
 * runaway recursion. Renew works only after Cleanup and while the script is not running.
 */
#include "script/script.h"

#include <algorithm>
#include <memory_resource>
#include <utility>

#include "core/host/service.h"
#include "core/logging/debug.h"
#include "core/time/timer_manager.h"
#include "script/script_manager.h"
#include "script/script_node.h"
#include "script/script_sim_manager.h"
#include "script/script_timer.h"

namespace Pellix {

Script::Script() { internal_events_.Initialize(static_cast<int>(InternalScriptEventId::Count)); }
// Takes the script out of RunningGraphs, which holds raw pointers. Hooks and finish callbacks are
// not called here; that takes Stop.
Script::~Script() { SetRunning(false); }

std::shared_ptr<Script> Script::Share(std::unique_ptr<Script> script) {
  // Reuses the memory of reference counters. Never freed: scripts may outlive everything else.
  static auto& counters = *new std::pmr::unsynchronized_pool_resource;
  // The last owner hands the script to ScriptManager::Retire instead of deleting it. The pool is
  // unsynchronized, so references must be created and released on one thread.
  return {script.release(),
          [](Script* done) { ScriptManager::Retire(std::unique_ptr<Script>(done)); },
          std::pmr::polymorphic_allocator<>(&counters)};
}

ScriptNode& Script::AddNode(std::unique_ptr<ScriptNode> node, int32_t id) {
  node->script_ = this;
  node->id_ = id;
  nodes_.push_back(std::move(node));
  return *nodes_.back();
}

std::string Script::Connect(Port* source, Port* target) {
  using Kind = Port::Kind;
  // Flow inputs and value outputs may have many connections. The other two kinds take one, and a
  // disabled one counts.
  const auto is_full = [](const Port& port) {
    return port.IsConnected() &&
           (port.GetKind() == Kind::FlowOutput || port.GetKind() == Kind::ValueInput);
  };
  if (!source || !target) {
    return "Source Port or Target Port is null when making a new Binder Connection";
  }
  if (is_full(*source)) return "Source port can accept no more connections";
  if (is_full(*target)) return "Target port can accept no more connections";
  const bool is_loop = &source->GetNode() == &target->GetNode();
  if (is_loop) return "Can't connect ports on the same parent node";
  // Together with the next two checks, this leaves only flow output to flow input and value output
  // to value input, which the casts in BindPorts rely on.
  if ((source->GetKind() == Kind::FlowOutput) != (target->GetKind() == Kind::FlowInput)) {
    return "Flow ports can only be connected to other Flow ports";
  }
  if (source->IsInput()) return "Can't connect input to input";
  if (!target->IsInput()) return "Can't connect output to output";
  if (!target->GetType().CanRead(source->GetType())) {
    return Format(
        "Can't connect ports. Type '{0}' is not assignable from Type '{1}' and there exists no "
        "internal convertion for those types.",
        target->GetType().Name, source->GetType().Name);
  }
  Join(*source, *target, false);
  return "";
}

void Script::Join(Port& source, Port& target, bool is_disabled) {
  connections_.push_back({&source, &target, is_disabled});
  // The node keeps a pointer into connections_, so the elements must not move when the container
  // grows.
  source.GetNode().connections_.push_back(&connections_.back());
  source.is_connected_ = target.is_connected_ = true;
}

const Connection* Script::FindConnection(const Port& port) const {
  const auto found = std::ranges::find_if(connections_, [&](const Connection& connection) {
    return connection.Source == &port || connection.Target == &port;
  });
  return found == connections_.end() ? nullptr : &*found;
}

void Script::StartGraph(Entity* entity, FinishCallback callback) {
  // A script that is stopping cannot be started by its own last flows.
  if (has_started_ && !is_running_ && !is_paused_) return;
  if (is_running_) {
    if (callback) on_finish_.push_back(std::move(callback));
    Debug::LogWarning("<b>Graph:</b> Graph is already Active.");
    return;
  }
  // On a resume, a new callback replaces those from before the pause; without one, they are kept.
  if (callback) {
    on_finish_.clear();
    on_finish_.push_back(std::move(callback));
  }
  const bool is_resumed = is_paused_;
  SetRunning(true);
  entity_ = entity;
  VisitTimers([](ScriptTimerBase& timer) { timer.Resume(); });
  // On a fresh start this hook runs before BindPorts, so inputs still give their constants and
  // outputs lead nowhere. It also runs on a resume, unlike the two hooks below.
  CallNodes(&ScriptNode::OnGraphStarting);
  has_started_ = true;
  BindPorts();
  if (!is_resumed) {
    CallNodes(&ScriptNode::OnGraphPreStarted);
    CallNodes(&ScriptNode::OnGraphStarted);
  }
  // A node may have paused the script meanwhile.
  if (is_running_) is_paused_ = false;
}

void Script::Stop(bool success) {
  if (!is_running_ && !is_paused_) return;
  SetRunning(false);
  is_paused_ = false;
  for (const auto& node : nodes_) node->has_failed_ = node->has_refused_cancel_ = false;
  // Unless Abort has unbound them, the ports are still bound here, so nodes can read their inputs
  // one last time. has_started_ is cleared only afterwards, which makes StartGraph refuse a
  // restart from these hooks.
  CallNodes(&ScriptNode::OnGraphStopped);
  VisitTimers([](ScriptTimerBase& timer) { timer.Stop(); });
  has_started_ = false;
  UnbindPorts();
  // A callback may start the script again, with new callbacks.
  Debug::GuardEach(std::exchange(on_finish_, {}), success);
}

void Script::Abort() {
  on_finish_.clear();
  // Unbound before Stop, so that the stop hooks read constants and pass no flow on.
  UnbindPorts();
  Stop(false);
}

void Script::Pause() {
  if (!is_running_) return;
  SetRunning(false);
  is_paused_ = true;
  VisitTimers([](ScriptTimerBase& timer) { timer.Pause(); });
  CallNodes(&ScriptNode::OnGraphPaused);
}

void Script::Cleanup() {
  if (!std::exchange(is_cleaned_up_, true)) CallNodes(&ScriptNode::OnCleanup);
}

void Script::Preload() {
  // The UnbindPorts at the end would cut a started script off from its connections.
  if (has_started_) return;
  BindPorts();
  for (const auto& node : nodes_) {
    if (!node->IsMute()) node->Protect([&] { node->Preload(); });
  }
  UnbindPorts();
}

bool Script::Renew() {
  const auto renew = [](const auto& node) { return node->Renew(); };
  if (!is_cleaned_up_ || is_running_ || is_endless_) return false;
  // Ends at the first node that refuses. The nodes before it have been renewed by then, while the
  // script still counts as cleaned up.
  if (!std::ranges::all_of(nodes_, renew)) return false;
  is_cleaned_up_ = false;
  blackboard_ = {};
  parameters_ = {};
  entity_ = {};
  return true;
}

SimRand& Script::GetRand() const {
  return parameters_.Rng ? *parameters_.Rng : Service::GetSim().GetSimRand();
}

void Script::EndEndless(const ScriptNode& node) {
  Debug::LogErrorFormat("Detected potential infinite recursion in script: {0}, at node '{1}' ({2})",
                        name_, node.GetName(), node.GetId());
  is_endless_ = true;
  // Breaks the recursion: outputs lose their targets and inputs give constants. is_endless_ keeps
  // BindPorts from undoing this until the timer fires.
  UnbindPorts();
  // Not at once: the stack may be deep already, and the script's callbacks may need much more.
  Service::GetSim().GetSimTimers().CreateSimTimer(1, false, [script = weak_from_this()](uint32_t) {
    const std::shared_ptr<Script> alive = script.lock();
    if (!alive) return;
    alive->is_endless_ = false;
    if (!alive->has_started_) return;
    // Bound again so that the stop hooks find their inputs connected.
    alive->BindPorts();
    alive->Stop(false);
  });
}

void Script::SetRunning(bool is_running) {
  is_running_ = is_running;
  // Leaves the simulation in which the script started, whichever is current now.
  if (running_in_) std::erase(running_in_->RunningGraphs, this);
  running_in_ = is_running ? &Service::GetSim().GetScriptSimManager() : nullptr;
  if (running_in_) running_in_->RunningGraphs.push_back(this);
}

void Script::BindPorts() {
  if (is_endless_) return;
  for (const auto& node : nodes_) {
    for (const Connection* connection : node->connections_) {
      if (connection->IsDisabled) continue;
      if (connection->Source->GetKind() == Port::Kind::FlowOutput) {
        static_cast<ScriptOutput*>(connection->Source)
            ->BindTo(static_cast<ScriptInputBase*>(connection->Target));
      } else {
        static_cast<ValueInputBase*>(connection->Target)
            ->Bind(*static_cast<ValueOutputBase*>(connection->Source));
      }
    }
  }
}

void Script::UnbindPorts() {
  for (const Connection& connection : connections_) {
    if (connection.Source->GetKind() == Port::Kind::FlowOutput) {
      static_cast<ScriptOutput*>(connection.Source)->BindTo(nullptr);
    } else {
      // The input keeps its getter_, but source_ alone decides whether it is used.
      static_cast<ValueInputBase*>(connection.Target)->source_ = nullptr;
    }
  }
}

void Script::CallNodes(void (ScriptNode::*hook)()) {
  for (const auto& node : nodes_) {
    node->Protect([&] { (node.get()->*hook)(); });
  }
}

void Script::VisitTimers(auto&& visit) {
  for (const auto& node : nodes_) {
    // next_ is read after the visit, so a visit must not unlink or destroy the timer.
    for (ScriptTimerBase* timer = node->timers_; timer; timer = timer->next_) visit(*timer);
  }
}

}  // namespace Pellix
