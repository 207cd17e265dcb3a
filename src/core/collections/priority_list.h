#pragma once

#include <algorithm>
#include <vector>

namespace Pellix::inline Collections {

/// Elements by descending priority, equal priorities in the order of adding. Holds each element
/// once and owns none.
template <class T>
class PriorityList {
 public:
  struct Entry {
    T* Element;
    int Priority;
  };

  int GetCount() const { return static_cast<int>(entries_.size()); }

  /// Returns the element's index, or -1 when it is null or already listed.
  int Add(T* element, int priority) {
    if (!element || IndexOf(element) >= 0) return -1;
    const auto place = std::find_if(entries_.begin(), entries_.end(),
                                    [&](const Entry& entry) { return entry.Priority < priority; });
    const int index = static_cast<int>(place - entries_.begin());
    entries_.insert(place, {element, priority});
    return index;
  }

  T* GetElement(int i) const { return entries_.at(static_cast<size_t>(i)).Element; }
  int GetPriority(int i) const { return entries_.at(static_cast<size_t>(i)).Priority; }
  /// Valid until the list changes. Writing a new priority to the entry does not move it.
  Entry& GetElementPriorityPair(int i) { return entries_.at(static_cast<size_t>(i)); }

  /// -1 when it is not listed.
  int IndexOf(const T* element) const {
    const auto found = std::find_if(entries_.begin(), entries_.end(),
                                    [&](const Entry& entry) { return entry.Element == element; });
    return found == entries_.end() ? -1 : static_cast<int>(found - entries_.begin());
  }
  void RemoveAt(int i) {
    static_cast<void>(entries_.at(static_cast<size_t>(i)));
    entries_.erase(entries_.begin() + i);
  }
  void Clear() { entries_.clear(); }

 private:
  std::vector<Entry> entries_;
};

}  // namespace Pellix::inline Collections
