// Nodes that send events to the game or to scripts, in the current simulation.

#include "content/schema/sheet_id.h"
#include "core/collections/tuples.h"
#include "core/host/service.h"
#include "core/logging/debug.h"
#include "entities/zones/interaction.h"
#include "game/event_observers.h"
#include "script/nodes/actions/action_nodes.h"
#include "script/nodes/node_kit.h"

namespace Vantor {

namespace {

/// Sends the events for `OnScriptEventNode`. While cancelled it only passes on control.
class SendScriptEventNode final : public ScriptNode {
  void OnCancel(bool cancel) override { is_cancelled_ = cancel; }

  void Trigger(Flow flow) {
    if (!is_cancelled_) Send();
    out_.Call(flow);
  }

  void Send() const {
    const TextValue event = event_.GetValue();
    if (event.Get().empty()) {
      Debug::LogWarning("[OnScriptEventNode::TriggerSendScriptEvent] Node has (null/empty) event.");
      return;
    }
    Service::GetSim().GetScriptEventManager().SendEvent(event.Get(), entity_.GetValue());
  }

  bool is_cancelled_ = false;
  ScriptInput<&SendScriptEventNode::Trigger> trigger_{this, "Trigger"};
  NameInput<&kSentScriptEvent> event_{this, "Event"};
  ValueInput<Entity*> entity_{this, "Entity"};
  ScriptOutput out_{this, "Out"};
};

/// Sends the event that a character has reached an interactable object, or has left it.
void SendInteractableGameEvent(Entity* entity, bool has_entered,
                               const NameOf<SheetId::Interactables>& interactable) {
  if (!entity || interactable.Get().empty()) {
    Debug::LogWarning(
        "[SendInteractableGameEventNode::TriggerSendGameEvent] Node has null inputs.");
    return;
  }
  InteractionEventInfo info(entity, interactable.Get());
  Service::GetSim().GetEventManager().SendEvent(
      has_entered ? EventId::InteractableZoneEntered : EventId::InteractableZoneExited, &info);
}

/// If the value is a `T`, sends it as a `Boxed` and returns true.
template <class T>
bool SendBoxed(EventId id, const AnyValue& value) {
  const T* held = value.Get<T>();
  if (held) SendSimEvent(id, Boxed<T>(*held));
  return held;
}

/// Null unless the value is an object that events can carry.
Object* GetAsPayload(const AnyValue& value) {
  if (const auto* entity = value.Get<EntityValue>()) return *entity;
  if (const auto* object = value.Get<Ref<EngineObject>>()) return object->Get();
  const auto* record = value.Get<RecordValue>();
  return record ? record->AsObject : nullptr;
}

void SendGameEvent(const NameOf<&kOneOf<EventId>>& name, const AnyValue& cookie) {
  if (name.Get().empty()) {
    Debug::LogWarning("[SendGameEventNode::TriggerSendGameEvent] Node has (null/empty) event.");
    return;
  }
  const auto id = ParseMember<EventId>(name);
  if (const auto* text = cookie.Get<TextValue>()) {
    SendSimEvent(id, Boxed(std::string(text->Get())));
  } else if (!SendBoxed<bool>(id, cookie) && !SendBoxed<int32_t>(id, cookie) &&
             !SendBoxed<float>(id, cookie) && !SendBoxed<Vector3>(id, cookie)) {
    Service::GetSim().GetEventManager().SendEvent(id, GetAsPayload(cookie));
  }
}

const NodeFunction kEventActions[] = {
    NodeFunction("SendGameEventNode", {"EventId", "Cookie"}, SendGameEvent).IgnoringCancel(),
    {"SendInteractableGameEventNode",
     {"Entity", "Has Entered", "Interactable UID"},
     SendInteractableGameEvent},
};

}  // namespace

void AddSendEventNodes(NodeTypes& types) {
  types.Add<SendScriptEventNode>("Vantor.Script.Nodes.Actions.Event.SendScriptEventNode");
  types.AddFunctions("Vantor.Script.Nodes.Actions.Event.{0}", kEventActions);
}

}  // namespace Vantor
