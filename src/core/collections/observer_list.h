#pragma once

#include <type_traits>

#include "core/collections/mutable_iterator.h"
#include "core/collections/priority_list.h"

namespace Pellix::inline Collections {

/// Who is told of something, by descending priority and then in the order of adding. Observers may
/// come and go at any time, also while the list calls them and from calls within calls: in each
/// pass whoever was listed at its start and stays is called exactly once. The list owns no
/// observer; each removes itself before it goes.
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
    for (Pass* pass = newest_pass_; pass; pass = pass->Outer) pass->Cursor.OnInsert(index);
  }

  /// Ignores observers that are not listed.
  void Remove(const Observer* observer) {
    const int index = observers_.IndexOf(observer);
    if (index < 0) return;
    observers_.RemoveAt(index);
    for (Pass* pass = newest_pass_; pass; pass = pass->Outer) pass->Cursor.OnRemove(index);
  }

  /// Running passes end with the observer that they are calling.
  void Clear() {
    observers_.Clear();
    for (Pass* pass = newest_pass_; pass; pass = pass->Outer) pass->Cursor.Reset();
  }

  /// One pass. A `call` that returns true ends it.
  template <class Call>
  void Dispatch(Call&& call) {
    Pass pass(*this);
    for (; pass.Cursor.IsActive(); pass.Cursor.Next()) {
      Observer& observer = *observers_.GetElement(pass.Cursor.GetIndex());
      if constexpr (std::is_same_v<std::invoke_result_t<Call, Observer&>, bool>) {
        if (call(observer)) return;
      } else {
        call(observer);
      }
    }
  }

 private:
  /// A dispatch that is under way. They nest, and an exception ends them like a return.
  struct Pass {
    explicit Pass(ObserverList& list)
        : List(list), Cursor(list.GetCount()), Outer(list.newest_pass_) {
      list.newest_pass_ = this;
    }
    Pass(const Pass&) = delete;
    Pass& operator=(const Pass&) = delete;
    ~Pass() { List.newest_pass_ = Outer; }

    ObserverList& List;
    MutableIterator Cursor;
    Pass* Outer;
  };

  PriorityList<Observer> observers_;
  Pass* newest_pass_ = nullptr;
};

}  // namespace Pellix::inline Collections
