#pragma once

#include <algorithm>
#include <utility>
#include <vector>

#include "network/wire/network_reader.h"
#include "network/wire/network_writer.h"

namespace Vantor {

/// Changes that clients must all get, in their order: those that have not been sent, or have
/// arrived and not taken effect.
template <class T>
struct ChangeList {
  /// Limit per message, which has to stay short. The rest is sent in the next ones.
  static constexpr size_t MAX_SENT = 24;

  std::vector<T> Items;

  void WriteTo(NetworkWriter& writer) const {
    const size_t count = std::min(Items.size(), MAX_SENT);
    writer.Write(static_cast<int32_t>(count));
    for (size_t i = 0; i < count; i++) writer.Write(Items[i]);
  }
  /// Forgets what `WriteTo` has written. False if nothing is left.
  bool DropSent() {
    const auto count = static_cast<ptrdiff_t>(std::min(Items.size(), MAX_SENT));
    Items.erase(Items.begin(), Items.begin() + count);
    return !Items.empty();
  }
  void ReadFrom(NetworkReader& reader) {
    const auto count = reader.CheckCount(reader.Read<int32_t>());
    for (size_t i = 0; i < count; i++) Items.push_back(reader.Read<T>());
  }
  /// Calls back with each, and forgets them. The calls may add some.
  template <class Apply>
  void TakeAll(Apply&& apply) {
    taken_.clear();
    taken_.swap(Items);
    for (const T& item : taken_) apply(item);
  }

 private:
  std::vector<T> taken_;
};

}  // namespace Vantor
