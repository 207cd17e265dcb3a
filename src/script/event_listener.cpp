/*
 * Keeps each listener to one subscription at a time. Start does nothing for the same manager and
 * event, and otherwise calls Stop before it registers anew.
 */
#include "script/event_listener.h"

#include <utility>

#include "core/host/service.h"

namespace Pellix {

EventManager& EventListenerBase::GetCurrentEvents() { return Service::GetSim().GetEventManager(); }

void EventListenerBase::Start(EventManager& events, int id) {
  if (events_.Get() == &events && id_ == id) return;
  // Must come before id_ changes, because Stop unregisters with the old id.
  Stop();
  events.RegisterObserver(this, id);
  events_ = &events;
  id_ = id;
}

void EventListenerBase::Stop() {
  if (EventManager* events = std::exchange(events_, nullptr).Get()) {
    events->UnregisterObserver(this, id_);
  }
}

void ScriptEventListenerBase::Start(std::string_view event_uid) {
  ScriptEventManager& events = Service::GetSim().GetScriptEventManager();
  if (events_.Get() == &events && event_uid_ == event_uid) return;
  Stop();
  event_uid_ = event_uid;
  events.RegisterObserver(this, event_uid);
  events_ = &events;
}

void ScriptEventListenerBase::Stop() {
  // Clearing events_ here makes a repeated Stop do nothing.
  if (ScriptEventManager* events = std::exchange(events_, nullptr).Get()) {
    events->UnregisterObserver(this, event_uid_);
  }
}

}  // namespace Pellix
