#pragma once

#include <string_view>

#include "game/event_id.h"
#include "script/event_listener.h"

namespace Vantor {

/// Begins a flow at each event of one kind in its script's simulation, also while the script is
/// paused. After "Disable" it ignores events until "Enable", or until the script starts or resumes.
class BaseEventNode : public ScriptNode {
 public:
  /// `output`: the name of the flow output, a literal.
  BaseEventNode(EventId id, std::string_view output) : id_(id), output_(this, output) {}

 protected:
  /// Copies values of the payload, which may soon be destroyed, into the node's outputs. False to
  /// ignore the event. Scripts can send anything, so the payload may be of any class.
  virtual bool Accept(Object* cookie);

 private:
  void OnGraphStarting() override { listener_.Start(id_); }
  void OnGraphStopped() override { listener_.Stop(); }

  void Enable(Flow) { listener_.Start(id_); }
  void Disable(Flow) { listener_.Stop(); }
  void OnEvent(Object* cookie);

  EventId id_;
  EventListener<&BaseEventNode::OnEvent> listener_{this};
  ScriptInput<&BaseEventNode::Enable> enable_{this, "Enable"};
  ScriptInput<&BaseEventNode::Disable> disable_{this, "Disable"};
  ScriptOutput output_;
};

}  // namespace Vantor
