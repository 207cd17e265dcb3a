#pragma once

#include <algorithm>
#include <iterator>
#include <string_view>
#include <utility>
#include <vector>

namespace Vantor {

/// Icons or texts for the buffs of one entity, the oldest first. When a buff ends, the later ones
/// move up, and its icon or text is reused for the next buff.
template <class Sign>
class BuffRow {
 public:
  /// `make` creates an icon or text if none is idle.
  Sign& Add(auto make) {
    if (idle_.empty()) idle_.push_back(make());
    active_.push_back(std::move(idle_.back()));
    idle_.pop_back();
    return active_.back();
  }
  /// Null if the buff isn't shown.
  Sign* FindActiveBuffText(std::string_view buff_uid) {
    const auto found =
        std::ranges::find_if(active_, [&](const Sign& sign) { return sign.Shows(buff_uid); });
    return found == active_.end() ? nullptr : &*found;
  }
  size_t GetCount() const { return active_.size(); }

  void RemoveAllAtOnce() {
    for (Sign& sign : active_) sign.RemoveAtOnce();
    std::ranges::move(std::exchange(active_, {}), std::back_inserter(idle_));
  }
  void ViewUpdate(float dt, auto get_place) {
    for (size_t slot = 0; slot < active_.size();) {
      Sign& sign = active_[slot];
      sign.SetPosition(get_place(slot));
      sign.ViewUpdate(dt);
      if (sign.CanRemove()) {
        idle_.push_back(std::move(sign));
        active_.erase(active_.begin() + static_cast<ptrdiff_t>(slot));
      } else {
        slot++;
      }
    }
  }

 private:
  std::vector<Sign> active_;
  std::vector<Sign> idle_;
};

}  // namespace Vantor
