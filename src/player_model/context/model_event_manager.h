#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "shared_support/linked_hash_map.h"

namespace Vantor::TarvoShared {

/// A change to the account, or something that the player did.
class ModelEvent {
 public:
  virtual ~ModelEvent() = default;
  /// The group whose listeners get the event.
  virtual std::string_view GetGroup() const = 0;
  /// Whether both events tell listeners the same, so that one of them is enough.
  virtual bool SaysTheSameAs(const ModelEvent& other) const { return this == &other; }
};

class IModelEventListener {
 public:
  virtual ~IModelEventListener() = default;
  virtual void HandleEvent(const ModelEvent& event) = 0;
};

/// Delivers events from rules to listeners, either at once or when the rule is done. Exceptions of
/// listeners reach the caller of `SendEvent` or `Flush`.
class ModelEventManager {
 public:
  /// The listener stays until the manager is destroyed. Listeners are called in the order of
  /// adding.
  void AddListener(std::string_view group, std::shared_ptr<IModelEventListener> listener);

  void SendEvent(const ModelEvent& event);

  // Posted events wait for `Flush`. Null throws an `ArgumentException`.
  void PostEvent(std::shared_ptr<const ModelEvent> event);
  /// Does nothing if another unique event that says the same is already waiting.
  void PostUniqueEvent(std::shared_ptr<const ModelEvent> event);

  /// Delivers the waiting events, unique ones last. Listeners may post, send and flush meanwhile.
  void Flush();
  /// Discards the waiting events, except for unique ones.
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
