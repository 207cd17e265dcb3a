#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "shared_support/linked_hash_map.h"

namespace Vantor::TarvoShared {

/// Something that a rule did to the account.
class ModelEvent {
 public:
  virtual ~ModelEvent() = default;
  /// The listeners' group that gets the event.
  virtual std::string_view GetGroup() const = 0;
  /// Whether one of the two is enough for the listeners.
  virtual bool SaysTheSameAs(const ModelEvent& other) const { return this == &other; }
};

class IModelEventListener {
 public:
  virtual ~IModelEventListener() = default;
  virtual void HandleEvent(const ModelEvent& event) = 0;
};

/// Brings events from rules to listeners, either at once or when the rule is done. An exception of
/// a listener reaches whoever sends or flushes.
class ModelEventManager {
 public:
  /// The listener stays until the manager is destroyed. Listeners are called in the order of
  /// adding.
  void AddListener(std::string_view group, std::shared_ptr<IModelEventListener> listener);

  void SendEvent(const ModelEvent& event);

  // Both wait for `Flush`. Null is an `ArgumentException`.
  void PostEvent(std::shared_ptr<const ModelEvent> event);
  /// Does nothing if an event that says the same is waiting already.
  void PostUniqueEvent(std::shared_ptr<const ModelEvent> event);

  /// Delivers all that waits, unique events last. Listeners may post, send and flush meanwhile.
  void Flush();
  /// Forgets what waits, except for unique events.
  void Clear() { events_.clear(); }

 private:
  using Queue = std::vector<std::shared_ptr<const ModelEvent>>;
  using Listeners = std::vector<std::shared_ptr<IModelEventListener>>;

  void Deliver(Queue& queue);

  Queue events_;
  Queue unique_events_;
  Portway::LinkedHashMap<std::string, Listeners> listeners_;
};

}  // namespace Vantor::TarvoShared
