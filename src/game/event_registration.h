#pragma once

#include <span>

#include "core/events/event_manager.h"
#include "game/event_id.h"
#include "platform/scenes/ref.h"

namespace Vantor {

/// Registers an observer for some events of one simulation, and ends that where it began, whichever
/// simulation is current by then.
class EventRegistration {
 public:
  /// Both arguments are lent for as long as this object lives.
  EventRegistration(IEventObserver* observer, std::span<const EventId> ids)
      : observer_(observer), ids_(ids) {}
  EventRegistration(const EventRegistration&) = delete;
  EventRegistration& operator=(const EventRegistration&) = delete;
  ~EventRegistration() { End(); }

  /// With the current simulation. Changes nothing if it has begun there.
  void Begin();
  void End();

 private:
  IEventObserver* observer_;
  std::span<const EventId> ids_;
  Ref<EventManager> events_;
};

}  // namespace Vantor
