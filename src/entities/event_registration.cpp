/*
 * Registers an observer for a list of events with the current simulation's event manager, and
 * remembers that manager so that `End` unregisters from the same one.
 */
#include "entities/event_registration.h"

#include <utility>

#include "core/host/service.h"

namespace Vantor {

void EventRegistration::Begin() {
  End();
  events_ = &Service::GetSim().GetEventManager();
  for (const EventId id : ids_) events_->RegisterObserver(observer_, id);
}

void EventRegistration::End() {
  EventManager* events = std::exchange(events_, nullptr);
  if (!events) return;
  for (const EventId id : ids_) events->UnregisterObserver(observer_, id);
}

}  // namespace Vantor
