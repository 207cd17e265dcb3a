#include "script/nodes/queries/payload_event_nodes.h"

#include "core/logging/debug.h"
#include "game/event_observers.h"
#include "script/script.h"

namespace Vantor {

bool OnExpectedIdBaseEventNode::Accept(Object* cookie) {
  const auto* id = dynamic_cast<Boxed<std::string>*>(cookie);
  const TextValue expected = expected_id_.GetValue();
  if (expected.IsNull() || (id && id->Value == expected.Get())) {
    return BaseEventWithCookieNode::Accept(cookie);
  }
  if (error_on_invalid_id_.GetValue()) {
    Debug::LogErrorFormat(
        "[OnExpetedIdBaseEventNode] - Supplied ID: {0} does not match expected ID: {1}",
        id ? id->Value : "", expected.Get());
    SendClientEvent(EventId::TutorialCriticalFailureOccurred, Boxed(GetScript().GetName()));
  }
  return false;
}

}  // namespace Vantor
