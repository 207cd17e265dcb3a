/*
 * Connects callbacks to event managers through entries, each of which is an observer that knows
 * its manager and event. The managers get plain pointers while `entries_` holds the ownership, so
 * an entry has to be unregistered before it is dropped, as `Remove` and `Clear` do.
 */
#include "game/event_observers.h"

#include <cassert>

#include "core/logging/debug.h"
#include "entities/entity.h"
#include "platform/scenes/type.h"

namespace Vantor {

/// A subscription. Stays alive while its callback runs, since the callback may remove it.
class EventObservers::Entry final : public IEventObserver,
                                    public std::enable_shared_from_this<Entry> {
 public:
  Entry(EventManager& events, EventId id, Handler handler)
      : events_(&events), id_(id), handler_(std::move(handler)) {}

  EventId GetId() const { return id_; }

  void Unregister() {
    if (events_) events_->UnregisterObserver(this, id_);
  }

  EatResponse OnEvent(int, Object* cookie) override {
    // Without this reference, a callback that removes its own subscription would destroy
    // `handler_` while it runs.
    const std::shared_ptr<Entry> running = shared_from_this();
    return handler_(cookie);
  }

 private:
  Ref<EventManager> events_;
  EventId id_;
  Handler handler_;
};

EventObservers::EventObservers() = default;
EventObservers::~EventObservers() { Clear(); }

void EventObservers::Add(EventManager& events, EventId id, Handler handler,
                         EventPriority priority) {
  auto entry = std::make_shared<Entry>(events, id, std::move(handler));
  events.RegisterObserver(entry.get(), id, priority);
  entries_.push_back(std::move(entry));
}

void EventObservers::ReportMisfit(const Object& payload) {
  Debug::LogErrorFormat("An event brings {0}, for which its observer has no use",
                        Type::Of(payload).GetShortName());
}

void EventObservers::Remove(EventId id) {
  std::erase_if(entries_, [id](const std::shared_ptr<Entry>& entry) {
    if (entry->GetId() != id) return false;
    entry->Unregister();
    return true;
  });
}

void EventObservers::Clear() {
  // The list is emptied before the loop, which then works on its own copy and doesn't depend on
  // `entries_` any more.
  for (const std::shared_ptr<Entry>& entry : std::exchange(entries_, {})) entry->Unregister();
}

void SendSimEvent(EventId id, Object& payload) {
  // Payloads that are not entities belong to no simulation and pass.
  assert(!dynamic_cast<Entity*>(&payload) ||
         &static_cast<Entity&>(payload).GetSim() == &Service::GetSim());
  Service::GetSim().GetEventManager().SendEvent(id, &payload);
}

}  // namespace Vantor
