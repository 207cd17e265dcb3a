#pragma once

#include <algorithm>
#include <utility>
#include <vector>

#include "platform/scenes/ref.h"

namespace Pellix::inline Platform {

/// Components that are stepped together in each frame, in the order of their addition. A step may
/// add, remove or destroy any of them.
template <class T>
class StepList {
 public:
  void Add(T& component) { components_.push_back(&component); }
  void Remove(T& component) {
    const auto found = std::ranges::find(components_, Ref(&component));
    if (found == components_.end()) return;
    *found = nullptr;
    has_gaps_ = true;
  }
  void Step(auto&& step) {
    // Components that are added meanwhile have their first step in the next frame.
    for (size_t i = 0, count = components_.size(); i < count; i++) {
      if (T* component = components_[i].Get()) step(*component);
    }
    if (std::exchange(has_gaps_, false)) {
      std::erase_if(components_, [](const Ref<T>& component) { return !component; });
    }
  }

 private:
  std::vector<Ref<T>> components_;
  bool has_gaps_ = false;
};

}  // namespace Pellix::inline Platform
