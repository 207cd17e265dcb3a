#pragma once

#include <functional>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Vantor {

/// Ids that wait to be loaded. Each is accepted only once, even after it was taken.
class LoadQueue {
 public:
  /// False if the id is empty or was added before.
  bool Add(std::string_view id) {
    if (id.empty() || seen_.contains(id)) return false;
    waiting_.push_back(*seen_.emplace(id).first);
    return true;
  }
  /// Takes all waiting ids, in the order of adding. The texts live as long as the queue.
  std::vector<std::string_view> Take() { return std::exchange(waiting_, {}); }

  bool IsEmpty() const { return waiting_.empty(); }

 private:
  std::set<std::string, std::less<>> seen_;
  std::vector<std::string_view> waiting_;
};

}  // namespace Vantor
