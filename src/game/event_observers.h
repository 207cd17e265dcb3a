#pragma once

#include <functional>
#include <memory>
#include <type_traits>
#include <utility>
#include <vector>

#include "core/events/event_manager.h"
#include "core/host/service.h"
#include "game/event_id.h"

namespace Vantor {

/// The event subscriptions of the object that has this as a member. They end with that object, so
/// callbacks may capture `this`. A callback may add or clear subscriptions, and destroy the object.
///
///     events_.OnClient(EventId::WipeInFinished, [this] { Show(); });
///     events_.OnSim(EventId::EntityDamaged, [this](const EntityDamagedEventInfo& info) { … });
///
/// A callback takes no parameter, or an `Object*` (null without a payload), or a reference to the
/// payload's class. With a reference, it is only called for payloads of this class. It may return
/// an `EatResponse`.
class EventObservers {
 public:
  EventObservers();
  EventObservers(const EventObservers&) = delete;
  EventObservers& operator=(const EventObservers&) = delete;
  ~EventObservers();

  /// Subscribes to the application's events, which include those of the client's simulation.
  void OnClient(EventId id, auto callback, EventPriority priority = EventPriority::Default) {
    Add(Service::GetClientEventManager(), id, Adapt(std::move(callback)), priority);
  }
  /// Subscribes to the events of the simulation that is current during this call.
  void OnSim(EventId id, auto callback, EventPriority priority = EventPriority::Default) {
    Add(Service::GetSim().GetEventManager(), id, Adapt(std::move(callback)), priority);
  }

  void Remove(EventId id);
  void Clear();
  bool IsEmpty() const { return entries_.empty(); }

 private:
  using Handler = std::function<EatResponse(Object*)>;
  class Entry;

  template <class Result, class Payload>
  static std::remove_reference_t<Payload>* GetPayloadPointer(std::function<Result(Payload)>);

  template <class Callback, class... Payload>
  static EatResponse Call(Callback& callback, Payload&... payload) {
    if constexpr (std::is_same_v<decltype(callback(payload...)), EatResponse>) {
      return callback(payload...);
    } else {
      callback(payload...);
      return EatResponse::NotEaten;
    }
  }

  template <class Callback>
  static Handler Adapt(Callback callback) {
    return [callback = std::move(callback)]([[maybe_unused]] Object* cookie) mutable {
      if constexpr (std::is_invocable_v<Callback&>) {
        return Call(callback);
      } else if constexpr (std::is_invocable_v<Callback&, Object*>) {
        return Call(callback, cookie);
      } else {
        auto* payload = dynamic_cast<decltype(GetPayloadPointer(std::function(callback)))>(cookie);
        if (payload) return Call(callback, *payload);
        if (cookie) ReportMisfit(*cookie);
        return EatResponse::NotEaten;
      }
    };
  }

  /// Logs an error instead of asserting, since scripts may send any payload.
  static void ReportMisfit(const Object& payload);

  void Add(EventManager& events, EventId id, Handler handler, EventPriority priority);

  std::vector<std::shared_ptr<Entry>> entries_;
};

/// Sends to the observers of `OnClient`. The payload may be a temporary.
inline void SendClientEvent(EventId id) { Service::GetClientEventManager().SendEvent(id); }
inline void SendClientEvent(EventId id, Object&& payload) {
  Service::GetClientEventManager().SendEvent(id, &payload);
}
inline void SendClientEvent(EventId id, Object& payload) {
  Service::GetClientEventManager().SendEvent(id, &payload);
}

/// Sends the event in the current simulation, to which `payload` must belong if it is an entity.
inline void SendSimEvent(EventId id) { Service::GetSim().GetEventManager().SendEvent(id); }
void SendSimEvent(EventId id, Object& payload);
inline void SendSimEvent(EventId id, Object&& payload) { SendSimEvent(id, payload); }

}  // namespace Vantor
