#pragma once

#include <type_traits>

#include "core/collections/passes.h"
#include "core/collections/priority_list.h"
#include "core/logging/debug.h"

namespace Pellix::inline Collections {

/// Observers by descending priority, then in the order of adding. They may be added and removed at
/// any time, even by an observer that the list is calling: a pass calls each observer once if it
/// was listed at the start of the pass and hasn't been removed. Exceptions of observers are logged,
/// and don't stop the pass; only a `LoggedException` is passed on. The list owns no observer; each
/// must be removed before it is destroyed.
template <class Observer>
class ObserverList {
 public:
  ObserverList() = default;
  ObserverList(const ObserverList&) = delete;
  ObserverList& operator=(const ObserverList&) = delete;

  int GetCount() const { return observers_.GetCount(); }

  /// Ignores null and observers that are listed already.
  void Add(Observer* observer, int priority = 0) {
    const int index = observers_.Add(observer, priority);
    if (index < 0) return;
    passes_.OnInsert(index);
  }

  /// Ignores observers that are not listed.
  void Remove(const Observer* observer) {
    const int index = observers_.IndexOf(observer);
    if (index < 0) return;
    observers_.RemoveAt(index);
    passes_.OnRemove(index);
  }

  /// Running passes end with the observer that they are calling.
  void Clear() {
    observers_.Clear();
    passes_.OnClear();
  }

  /// Calls `call` with each observer. `call` may return true to end the pass.
  template <class Call>
  void Dispatch(Call&& call) {
    Passes::Pass pass(passes_, GetCount());
    for (; pass.Cursor.IsActive(); pass.Cursor.Next()) {
      Observer& observer = *observers_.GetElement(pass.Cursor.GetIndex());
      if constexpr (std::is_same_v<std::invoke_result_t<Call, Observer&>, bool>) {
        bool is_over = false;
        Debug::Guard([&] { is_over = call(observer); });
        if (is_over) return;
      } else {
        Debug::Guard([&] { call(observer); });
      }
    }
  }

 private:
  PriorityList<Observer> observers_;
  Passes passes_;
};

}  // namespace Pellix::inline Collections
