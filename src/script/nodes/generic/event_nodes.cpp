// Nodes that begin flows when their script starts or stops, or when a script sends an event.

#include <utility>

#include "script/nodes/generic/generic_nodes.h"
#include "script/nodes/node_kit.h"

namespace Pellix {

namespace {

/// Fires at the script's first start only.
class OnAwakeEventNode final : public ScriptNode {
  void OnGraphStarted() override {
    // The flag is set before the flow begins and survives a stop, so a later start does not fire
    // again until Renew clears it.
    if (!std::exchange(has_started_, true)) awake_.Call(Flow());
  }
  bool Renew() override {
    has_started_ = false;
    return true;
  }

  bool has_started_ = false;
  ScriptOutput awake_{this, "Awake"};
};

// Fires at every start, unlike OnAwakeEventNode. It keeps no state, so Renew has nothing to reset.
class OnEnabledEventNode final : public ScriptNode {
  void OnGraphStarted() override { enabled_.Call(Flow()); }
  bool Renew() override { return true; }

  ScriptOutput enabled_{this, "Enabled"};
};

// Begins its flow while the script is being stopped.
class OnDisabledEventNode final : public ScriptNode {
  void OnGraphStopped() override { disabled_.Call(Flow()); }
  bool Renew() override { return true; }

  ScriptOutput disabled_{this, "Disabled"};
};

/// Receives one kind of script event until "Disable" or a stop, and again from "Enable" on.
class OnScriptEventNode final : public ScriptNode {
  // Listening begins before the start proper, so events sent while other nodes are starting are
  // not lost; OnEvent holds them back until OnGraphStarted. An empty event name starts no
  // listener.
  void OnGraphPreStarted() override {
    const TextValue event = event_.GetValue();
    if (is_enabled_ && !event.Get().empty()) listener_.Start(event.Get());
  }

  void OnGraphStarted() override {
    // Set before the replay, so an event sent by a replayed flow is received at once and not put
    // into the list.
    has_started_ = true;
    for (const EntityHandle& entity : std::exchange(early_, {})) {
      // A replayed flow may stop the script, and the remaining events are then dropped.
      if (GetScript().HasStarted()) Receive(entity.Get());
    }
  }

  void OnGraphStopped() override {
    // This also clears is_enabled_, so a restarted script hears nothing until "Enable" is
    // triggered.
    Disable(Flow());
    early_.clear();
  }

  void Enable(Flow) {
    if (is_enabled_) return;
    const TextValue event = event_.GetValue();
    if (event.IsNull()) throw ArgumentException("There is no event to listen to");
    listener_.Start(event.Get());
    // Set last: if the null event throws, the node still counts as disabled and "Enable" can be
    // tried again.
    is_enabled_ = true;
  }

  void Disable(Flow) {
    listener_.Stop();
    is_enabled_ = false;
  }

  void OnEvent(Object* cookie) {
    // A payload that is no entity becomes null. The event is still received, with an empty
    // "Entity" output.
    auto* entity = dynamic_cast<Entity*>(cookie);
    if (has_started_) {
      Receive(entity);
    } else {
      early_.emplace_back(entity);
    }
  }

  void Receive(Entity* entity) {
    // Stored before the call, so that nodes in the flow read the entity of this event and not of
    // the previous one.
    entity_.Value = entity;
    received_.Call(Flow());
  }

  bool is_enabled_ = true;
  bool has_started_ = false;
  std::vector<EntityHandle> early_;  // Payloads of events received during the script's start.
  ScriptEventListener<&OnScriptEventNode::OnEvent> listener_{this};
  ScriptInput<&OnScriptEventNode::Enable> enable_{this, "Enable"};
  ScriptInput<&OnScriptEventNode::Disable> disable_{this, "Disable"};
  NameInput<&kHeardScriptEvent> event_{this, "Event"};
  ScriptOutput received_{this, "Received"};
  StoredOutput<Entity*> entity_{this, "Entity"};
};

}  // namespace

void AddEventNodes(NodeTypes& types) {
  types.Add<OnAwakeEventNode>("Pellix.Script.Nodes.Events.Scripts.OnAwakeEventNode");
  types.Add<OnEnabledEventNode>("Pellix.Script.Nodes.Events.Scripts.OnEnabledEventNode");
  types.Add<OnDisabledEventNode>("Pellix.Script.Nodes.Events.Scripts.OnDisabledEventNode");
  types.Add<OnScriptEventNode>("Pellix.Script.Nodes.Events.Scripts.OnScriptEventNode");
}

}  // namespace Pellix
