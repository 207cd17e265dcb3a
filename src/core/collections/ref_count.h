#pragma once

namespace Pellix::inline Structures {

/// Counts reasons or users; never below 0.
class RefCount {
 public:
  RefCount() = default;
  explicit RefCount(int count) : count_(count) {}

  int GetCount() const { return count_; }
  /// `AddRef` and `Release` return the new count.
  int AddRef() { return ++count_; }
  int Release() { return count_ > 0 ? --count_ : 0; }
  void Reset() { count_ = 0; }

 private:
  int count_ = 0;
};

}  // namespace Pellix::inline Structures
