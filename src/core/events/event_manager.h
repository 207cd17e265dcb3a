#pragma once

#include <cstdint>
#include <memory>
#include <type_traits>

#include "core/collections/observer_list.h"
#include "platform/scenes/ref.h"

namespace Pellix {

/// Whether an observer keeps the event from the observers after it.
enum class EatResponse { NotEaten, Eaten };

/// Observers with a higher priority are called first.
enum class EventPriority { AfterDefault, Default, BeforeDefault };

class IEventObserver {
 public:
  /// `cookie` is the sender's payload, or null. It is valid during the call only.
  virtual EatResponse OnEvent(int id, Object* cookie) = 0;

 protected:
  ~IEventObserver() = default;
};

/// Publish and subscribe by integer ids, whose number is set once for each manager. Events are
/// delivered inside `SendEvent`; observers may register, unregister and send while they are called.
class EventManager : public EngineObject {
 public:
  /// Makes the ids 0 to `event_count` - 1 valid. A later call must have the same count.
  void Initialize(int event_count);
  /// 0 before `Initialize`.
  int GetEventCount() const { return event_count_; }

  /// A second registration for the same id changes nothing. The observer must unregister before it
  /// is destroyed.
  void RegisterObserver(IEventObserver* observer, int id,
                        EventPriority priority = EventPriority::Default);
  void UnregisterObserver(IEventObserver* observer, int id);

  void SendEvent(int id, Object* cookie = nullptr);

  // Overloads for ids that are members of an enumeration.

  template <class E>
  requires std::is_enum_v<E>
  void RegisterObserver(IEventObserver* observer, E id,
                        EventPriority priority = EventPriority::Default) {
    RegisterObserver(observer, static_cast<int>(id), priority);
  }
  template <class E>
  requires std::is_enum_v<E>
  void UnregisterObserver(IEventObserver* observer, E id) {
    UnregisterObserver(observer, static_cast<int>(id));
  }
  template <class E>
  requires std::is_enum_v<E>
  void SendEvent(E id, Object* cookie = nullptr) { SendEvent(static_cast<int>(id), cookie); }

 private:
  using Observers = ObserverList<IEventObserver>;

  Observers& GetObservers(int id, const char* purpose);

  std::unique_ptr<Observers[]> observers_by_id_;
  int event_count_ = 0;
};

}  // namespace Pellix
