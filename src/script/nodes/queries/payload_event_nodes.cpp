/*
 * Turns an event's payload into a node's output and decides whether the node fires. Each `Take`
 * writes the output only when it returns true, so a payload of another type leaves the last value
 * in place. `Accept` checks the id first and lets the base class take the payload only if the id
 * fits.
 */
#include "script/nodes/queries/payload_event_nodes.h"

#include "core/collections/tuples.h"
#include "core/logging/debug.h"
#include "game/event_observers.h"
#include "script/script.h"

namespace Vantor {

bool Take(Object* payload, StoredOutput<Entity*>& output) {
  auto* entity = dynamic_cast<Entity*>(payload);
  if (entity) output.Value = entity;
  return entity;
}

bool Take(Object* payload, StoredOutput<int32_t>& output) {
  const auto* number = dynamic_cast<Boxed<int32_t>*>(payload);
  if (number) output.Value = number->Value;
  return number;
}

bool Take(Object* payload, StoredOutput<TextValue>& output) {
  const auto* text = dynamic_cast<Boxed<std::string>*>(payload);
  if (text || !payload) output.Value.Assign(text ? std::string_view(text->Value) : "");
  return text || !payload;
}

bool OnExpectedIdBaseEventNode::Accept(Object* cookie) {
  const auto* id = dynamic_cast<Boxed<std::string>*>(cookie);
  const TextValue expected = expected_id_.GetValue();
  // With an expected id set, a null payload fails here, although `Take` would accept it as empty
  // text.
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
