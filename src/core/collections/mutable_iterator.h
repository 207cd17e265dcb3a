#pragma once

namespace Pellix::inline Structures {

/// The cursor of a pass over a list that may change meanwhile: each element that was listed at the
/// start and stays is visited exactly once. The owner of the list reports each change.
class MutableIterator {
 public:
  MutableIterator() = default;
  explicit MutableIterator(int count) : count_(count) {}

  void Init(int count) {
    index_ = 0;
    count_ = count;
  }
  void Reset() { Init(0); }
  bool IsActive() const { return index_ < count_; }
  void Next() { index_++; }

  int GetIndex() const { return index_; }
  /// Moves the cursor from the first element to `index`. Ignored if the cursor is elsewhere.
  void SetIndex(int index) {
    if (index_ == 0) index_ = index;
  }
  int GetCount() const { return count_; }

  /// The element at `i` has been removed.
  void OnRemove(int i) {
    // Elements appended after the start aren't part of the pass.
    if (i >= count_) return;
    count_--;
    if (index_ >= i) index_--;
  }
  /// An element has been inserted at `i`.
  void OnInsert(int i) {
    if (i >= count_) return;
    count_++;
    if (index_ >= i) index_++;
  }

 private:
  int index_ = 0;
  int count_ = 0;
};

}  // namespace Pellix::inline Structures
