#pragma once

#include <algorithm>
#include <vector>

#include "platform/system/exception.h"

namespace Pellix::inline Collections {

/// A first-in, first-out queue that can tell whether it contains an equal item. To visit or change
/// the items in place, go through `GetCount` slots: the first is `GetStartIndex()`, and
/// `GetNextIndex` returns the one after a slot.
template <class T>
class EquatableItemQueue {
 public:
  static constexpr int MINIMUM_CAPACITY = 4;

  explicit EquatableItemQueue(int capacity = MINIMUM_CAPACITY)
      : items_(static_cast<size_t>(std::max(capacity, MINIMUM_CAPACITY))) {}

  int GetCount() const { return count_; }
  int GetStartIndex() const { return head_; }
  /// Equal to `GetStartIndex` when the queue is empty or full.
  int GetEndIndex() const { return (head_ + count_) % GetCapacity(); }
  int GetNextIndex(int index) const { return (index + 1) % GetCapacity(); }

  /// The item in a slot of the ring, queued or not.
  T& operator[](int slot) { return items_.at(static_cast<size_t>(slot)); }
  const T& operator[](int slot) const { return items_.at(static_cast<size_t>(slot)); }

  /// Adds the item even if an equal one is queued.
  void Enqueue(T item) {
    if (count_ == GetCapacity()) {
      std::rotate(items_.begin(), items_.begin() + head_, items_.end());
      head_ = 0;
      items_.resize(items_.size() * 2);
    }
    items_[static_cast<size_t>(GetEndIndex())] = std::move(item);
    count_++;
  }

  T Dequeue() {
    if (count_ == 0) throw InvalidOperationException("The queue is empty");
    T item = items_[static_cast<size_t>(head_)];
    head_ = GetNextIndex(head_);
    count_--;
    return item;
  }

  bool Contains(const T& item) const {
    for (int i = 0, slot = head_; i < count_; i++, slot = GetNextIndex(slot)) {
      if (items_[static_cast<size_t>(slot)] == item) return true;
    }
    return false;
  }

 private:
  int GetCapacity() const { return static_cast<int>(items_.size()); }

  std::vector<T> items_;
  int head_ = 0;
  int count_ = 0;
};

}  // namespace Pellix::inline Collections
