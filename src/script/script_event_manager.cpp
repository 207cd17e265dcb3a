/*
 * Delivers events by name to lists of observers. A list exists only while its event has observers:
 * the first registration creates it, and removing the last observer erases it. An event without a
 * list is dropped and not kept for later observers.
 */
#include "script/script_event_manager.h"

#include "platform/system/exception.h"
#include "platform/text/format.h"

namespace Pellix {

void ScriptEventManager::RegisterObserver(IScriptEventObserver* observer,
                                          std::string_view event_uid, EventPriority priority) {
  if (!observer) {
    throw ArgumentException(Format("Cannot register a null observer for: {0}", event_uid));
  }
  auto found = observers_by_uid_.find(event_uid);
  if (found == observers_by_uid_.end()) {
    found = observers_by_uid_.emplace(event_uid, std::make_shared<Observers>()).first;
  }
  found->second->Add(observer, static_cast<int>(priority));
}

void ScriptEventManager::UnregisterObserver(IScriptEventObserver* observer,
                                            std::string_view event_uid) {
  const auto found = observers_by_uid_.find(event_uid);
  if (found == observers_by_uid_.end()) return;
  found->second->Remove(observer);
  // An observer that registers after this gets a new list, which a `SendEvent` still looping over
  // the old one doesn't visit.
  if (found->second->GetCount() == 0) observers_by_uid_.erase(found);
}

void ScriptEventManager::SendEvent(std::string_view event_uid, Object* cookie) {
  const auto found = observers_by_uid_.find(event_uid);
  if (found == observers_by_uid_.end()) return;
  // Keeps the list alive, since its last observer may unregister during the loop.
  const std::shared_ptr<Observers> observers = found->second;
  observers->Dispatch([cookie](IScriptEventObserver& observer) {
    return observer.OnEvent(cookie) == EatResponse::Eaten;
  });
}

}  // namespace Pellix
