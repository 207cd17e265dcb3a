#pragma once

#include <functional>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Vantor {

/// Ids that wait for their load. Each gets in only once, also after it has left.
class LoadQueue {
 public:
  /// False for one that has been here, and for an empty one.
  bool Add(std::string_view id) {
    if (id.empty() || seen_.contains(id)) return false;
    waiting_.push_back(*seen_.emplace(id).first);
    return true;
  }
  /// In the order of their arrival. The texts live as long as the queue.
  std::vector<std::string_view> Take() { return std::exchange(waiting_, {}); }

  bool IsEmpty() const { return waiting_.empty(); }

 private:
  std::set<std::string, std::less<>> seen_;
  std::vector<std::string_view> waiting_;
};

}  // namespace Vantor
