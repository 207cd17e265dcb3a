/*
 * Registers the observer with the current simulation's event manager and remembers that manager,
 * so that `End` finds it again.
 */
#include "game/event_registration.h"

#include <utility>

#include "core/host/service.h"

namespace Vantor {

void EventRegistration::Begin() {
  EventManager& events = Service::GetSim().GetEventManager();
  if (events_.Get() == &events) return;
  // An observer serves one simulation at a time.
  End();
  events_ = &events;
  for (const EventId id : ids_) events.RegisterObserver(observer_, id);
}

void EventRegistration::End() {
  EventManager* events = std::exchange(events_, nullptr).Get();
  if (!events) return;
  for (const EventId id : ids_) events->UnregisterObserver(observer_, id);
}

}  // namespace Vantor
