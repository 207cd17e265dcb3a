#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <vector>

#include "platform/system/console.h"
#include "platform/system/subscription.h"

namespace Pellix::inline Platform {

/// Callbacks in the order of their subscription. While they run they may do anything: subscribe,
/// unsubscribe, call `Send` again, or destroy the list's owner.
template <class... Arguments>
class CallbackList {
 public:
  using Callback = std::function<void(Arguments...)>;

  CallbackList() = default;
  /// Copies of an object begin without its subscribers.
  CallbackList(const CallbackList&) {}
  CallbackList& operator=(const CallbackList&) = delete;

  Subscription Subscribe(Callback callback) {
    auto entry = std::make_shared<Callback>(std::move(callback));
    entries_->push_back(entry);
    return Subscription([entries = std::weak_ptr(entries_), entry] {
      if (const auto list = entries.lock()) std::erase(*list, entry);
    });
  }

  /// An exception of a callback is logged, and the others still run.
  void Send(Arguments... arguments) const {
    // Keeps the callbacks alive, since any of them may destroy the owner or unsubscribe.
    const std::shared_ptr<Entries> list = entries_;
    const Entries now = *list;
    for (const auto& entry : now) {
      if (std::ranges::count(*list, entry) == 0) continue;  // Unsubscribed by a callback.
      try {
        (*entry)(arguments...);
      } catch (...) {
        Console::WriteException(std::current_exception(), "a callback of the user interface");
      }
    }
  }

 private:
  using Entries = std::vector<std::shared_ptr<Callback>>;

  std::shared_ptr<Entries> entries_ = std::make_shared<Entries>();
};

/// A `CallbackList` whose callbacks can't change the arguments.
template <class... Arguments>
using Event = CallbackList<const Arguments&...>;

}  // namespace Pellix::inline Platform
