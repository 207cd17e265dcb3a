#pragma once

#include <memory>
#include <string_view>

#include "content/schema.h"
#include "core/collections/observer_list.h"
#include "core/collections/text_map.h"
#include "core/events/event_manager.h"
#include "platform/scenes/ref.h"

namespace Pellix {

/// Names of events that a script receives, for `NameInput`: some script must send each of them.
inline constexpr ColumnType kHeardScriptEvent{.Means = ColumnType::Meaning::RowUid,
                                              .Refers = {"the events that scripts send"}};
/// Names of events that a script sends. Any text is valid, and defines an event.
inline constexpr ColumnType kSentScriptEvent{.Refers = kHeardScriptEvent.Refers};

class IScriptEventObserver {
 public:
  /// `cookie` is the sender's payload, or null. It is valid during the call only.
  virtual EatResponse OnEvent(Object* cookie) = 0;

 protected:
  ~IScriptEventObserver() = default;
};

/// Events that scripts send to each other, by names from content. Each simulation has its own.
/// Delivered like the events of `EventManager`.
class ScriptEventManager final : public EngineObject {
 public:
  /// A second registration for the same event changes nothing. The observer must unregister before
  /// it is destroyed.
  void RegisterObserver(IScriptEventObserver* observer, std::string_view event_uid,
                        EventPriority priority = EventPriority::Default);
  void UnregisterObserver(IScriptEventObserver* observer, std::string_view event_uid);
  void SendEvent(std::string_view event_uid, Object* cookie = nullptr);

 private:
  using Observers = ObserverList<IScriptEventObserver>;

  TextMap<std::shared_ptr<Observers>> observers_by_uid_;
};

}  // namespace Pellix
