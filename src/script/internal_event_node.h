#pragma once

#include "script/event_listener.h"
#include "script/script.h"

namespace Pellix {

/// Begins a flow at events that the program sends to this script alone.
class OnInternalEventNode : public ScriptNode {
 protected:
  explicit OnInternalEventNode(InternalScriptEventId id) : id_(id) {}

  void OnGraphStarted() override {
    listener_.Start(GetScript().GetInternalEvents(), static_cast<int>(id_));
  }
  void OnGraphStopped() override { listener_.Stop(); }

  /// Fires "Received". Overrides first store the payload's values in outputs.
  virtual void OnEvent(Object*) { received_.Call(Flow()); }

 private:
  InternalScriptEventId id_;
  EventListener<&OnInternalEventNode::OnEvent> listener_{this};
  ScriptOutput received_{this, "Received"};
};

}  // namespace Pellix
