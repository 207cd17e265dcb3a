/*
 * Keeps listeners by group and passes events to them, at once through `SendEvent` or later through
 * two queues that `Flush` empties. Both ways end in `SendEvent`, which looks up the listeners when
 * the event is delivered, not when it is posted.
 */
#include "player_model/context/model_event_manager.h"

#include <algorithm>
#include <utility>

#include "platform/system/exception.h"

namespace Vantor::TarvoShared {

void ModelEventManager::AddListener(std::string_view group,
                                    std::shared_ptr<IModelEventListener> listener) {
  if (!listeners_.ContainsKey(group)) listeners_.Add(group, {});
  listeners_.Get(group).push_back(std::move(listener));
}

void ModelEventManager::SendEvent(const ModelEvent& event) {
  // Null if nobody listens to the group, in which case the event is dropped.
  const Listeners* listeners = listeners_.Find(event.GetGroup());
  // By index, since a listener may add another one.
  for (size_t i = 0; listeners && i < listeners->size(); i++) (*listeners)[i]->HandleEvent(event);
}

void ModelEventManager::PostEvent(std::shared_ptr<const ModelEvent> event) {
  if (!event) throw Pellix::ArgumentException("event");
  events_.push_back(std::move(event));
}

void ModelEventManager::PostUniqueEvent(std::shared_ptr<const ModelEvent> event) {
  if (!event) throw Pellix::ArgumentException("event");
  // Compares only with events still in the queue. Once delivery has taken an event out, the same
  // change can be posted again.
  const bool waits = std::any_of(unique_events_.begin(), unique_events_.end(),
                                 [&](auto& waiting) { return waiting->SaysTheSameAs(*event); });
  if (!waits) unique_events_.push_back(std::move(event));
}

// Each loop repeats because listeners may add to its queue during delivery.
void ModelEventManager::Flush() {
  while (!events_.empty()) Deliver(events_);
  while (!unique_events_.empty()) Deliver(unique_events_);
}

void ModelEventManager::Deliver(Queue& queue) {
  // Empties the queue first, since a listener may start another action, which calls `Flush` too.
  for (const auto& event : std::exchange(queue, {})) SendEvent(*event);
}

}  // namespace Vantor::TarvoShared
