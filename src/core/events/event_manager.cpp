/*
 * Keeps one list of observers for each event id and hands an event to the list of its id.
 * `Initialize` creates the lists, and the other methods reach them through `GetObservers`, which
 * checks the id; until then the count is 0 and every id is refused.
 */
#include "core/events/event_manager.h"

#include "platform/system/exception.h"
#include "platform/text/format.h"

namespace Pellix {

void EventManager::Initialize(int event_count) {
  // Repeating the same count returns here, which keeps the lists and their observers.
  if (event_count == event_count_) return;
  if (event_count_ > 0) {
    throw InvalidOperationException(Format("EventManager already initialized with count {0} != {1}",
                                           event_count_, event_count));
  }
  if (event_count < 0) throw ArgumentException(Format("Invalid event count: {0}", event_count));
  event_count_ = event_count;
  observers_by_id_ = std::make_unique<Observers[]>(static_cast<size_t>(event_count));
}

void EventManager::RegisterObserver(IEventObserver* observer, int id, EventPriority priority) {
  if (!observer) throw ArgumentException(Format("Cannot register a null event: {0}", id));
  GetObservers(id, "register").Add(observer, static_cast<int>(priority));
}

void EventManager::UnregisterObserver(IEventObserver* observer, int id) {
  GetObservers(id, "unregister").Remove(observer);
}

void EventManager::SendEvent(int id, Object* cookie) {
  // Returning true ends the dispatch, so an eaten event doesn't reach the observers further down
  // the list.
  GetObservers(id, "send").Dispatch([id, cookie](IEventObserver& observer) {
    return observer.OnEvent(id, cookie) == EatResponse::Eaten;
  });
}

// `purpose` is the verb for the error message, such as "send".
EventManager::Observers& EventManager::GetObservers(int id, const char* purpose) {
  if (id < 0 || id >= event_count_) {
    throw ArgumentException(Format("Invalid event id to {0}: {1}/{2}", purpose, id, event_count_));
  }
  return observers_by_id_[static_cast<size_t>(id)];
}

}  // namespace Pellix
