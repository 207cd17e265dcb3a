#pragma once

#include <algorithm>
#include <concepts>
#include <utility>
#include <vector>

#include "platform/system/exception.h"

namespace Pellix::inline Collections {

/// Base of the elements of a `PriorityQueue`, which stores their positions here.
struct PriorityElement {
  int HeapIndex = 0;
};

template <class T>
concept HasPriority = std::derived_from<T, PriorityElement> && requires(const T& a, const T& b) {
  /// Strict: no element is higher than itself or its equal.
  { a.IsHigherPriority(b) } -> std::same_as<bool>;
};

/// A heap that can find, replace and remove any of its elements, as graph searches need. It does
/// not own them. Equal priorities come in a deterministic order, but not in that of insertion.
template <class T>
class PriorityQueue {
 public:
  static constexpr int DEFAULT_SIZE = 20;

  explicit PriorityQueue(int max_nodes = DEFAULT_SIZE) {
    static_assert(HasPriority<T>);
    if (max_nodes < 1) throw ArgumentException("Queue capacity cannot be zero or less");
    nodes_.reserve(static_cast<size_t>(max_nodes) + 1);
    nodes_.push_back(nullptr);
  }

  int GetCount() const { return static_cast<int>(nodes_.size()) - 1; }
  /// Null when the queue is empty.
  T* GetFirst() const { return GetCount() > 0 ? nodes_[1] : nullptr; }
  void Clear() { nodes_.resize(1); }

  bool Contains(const T& node) const {
    // A removed element keeps its last index.
    return node.HeapIndex >= 1 && node.HeapIndex <= GetCount() && nodes_[node.HeapIndex] == &node;
  }

  /// The node must not be queued already.
  void Enqueue(T& node) {
    nodes_.push_back(nullptr);
    Place(node, GetCount());
    CascadeUp(node);
  }

  /// Null when the queue is empty.
  T* Dequeue() {
    T* first = GetFirst();
    if (first) Remove(*first);
    return first;
  }

  /// The node must be queued.
  void Remove(const T& node) {
    const int index = node.HeapIndex;
    T& last = *nodes_.back();
    nodes_.pop_back();
    if (&last == &node) return;
    Place(last, index);
    OnNodeUpdated(last);
  }

  /// Replaces the element at `target_index` by `node` if `node` has a higher priority, and returns
  /// whether it did.
  bool TryUpdateNode(T& node, int target_index) {
    if (!node.IsHigherPriority(*nodes_.at(static_cast<size_t>(target_index)))) return false;
    Place(node, target_index);
    OnNodeUpdated(node);
    return true;
  }

  /// For tests: whether the heap is in order.
  bool IsValidQueue() const {
    for (int i = 2; i <= GetCount(); i++) {
      if (nodes_[i]->IsHigherPriority(*nodes_[i / 2]) || nodes_[i]->HeapIndex != i) return false;
    }
    return true;
  }

  // In heap order, not by priority.
  auto begin() const { return nodes_.begin() + 1; }
  auto end() const { return nodes_.end(); }

 private:
  void Place(T& node, int index) {
    nodes_[index] = &node;
    node.HeapIndex = index;
  }

  /// Moves the node up, also above parents of equal priority.
  void CascadeUp(T& node) {
    int index = node.HeapIndex;
    for (; index > 1 && !nodes_[index / 2]->IsHigherPriority(node); index /= 2) {
      Place(*nodes_[index / 2], index);
    }
    Place(node, index);
  }

  void CascadeDown(T& node) {
    int index = node.HeapIndex;
    while (2 * index <= GetCount()) {
      T* best = &node;
      for (int child = 2 * index; child <= std::min(2 * index + 1, GetCount()); child++) {
        if (nodes_[child]->IsHigherPriority(*best)) best = nodes_[child];
      }
      if (best == &node) break;
      Place(*best, std::exchange(index, best->HeapIndex));
    }
    Place(node, index);
  }

  void OnNodeUpdated(T& node) {
    if (node.HeapIndex > 1 && node.IsHigherPriority(*nodes_[node.HeapIndex / 2])) {
      CascadeUp(node);
    } else {
      CascadeDown(node);
    }
  }

  std::vector<T*> nodes_;  // Slot 0 stays empty: the children of slot i are 2i and 2i + 1.
};

}  // namespace Pellix::inline Collections
