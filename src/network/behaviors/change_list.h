#pragma once

#include <algorithm>
#include <utility>
#include <vector>

#include "network/wire/network_reader.h"
#include "network/wire/network_writer.h"

namespace Vantor {

/// A queue of changes, which clients must apply in order. On the server, changes stay in the queue
/// until `DropSent` removes them, and on a client until `TakeAll` does.
template <class T>
struct ChangeList {
  /// The maximum number of changes per message, since messages must be short. Further changes are
  /// sent in the next messages.
  static constexpr size_t MAX_SENT = 24;

  std::vector<T> Items;

  void WriteTo(NetworkWriter& writer) const {
    const size_t count = std::min(Items.size(), MAX_SENT);
    writer.Write(static_cast<int32_t>(count));
    for (size_t i = 0; i < count; i++) writer.Write(Items[i]);
  }
  /// Removes the changes that `WriteTo` has written. Returns false if the queue is then empty.
  bool DropSent() {
    const auto count = static_cast<ptrdiff_t>(std::min(Items.size(), MAX_SENT));
    Items.erase(Items.begin(), Items.begin() + count);
    return !Items.empty();
  }
  void ReadFrom(NetworkReader& reader) {
    const auto count = reader.CheckCount(reader.Read<int32_t>());
    for (size_t i = 0; i < count; i++) Items.push_back(reader.Read<T>());
  }
  /// Calls `apply` with each change, and removes the changes from the queue. Changes that `apply`
  /// adds to the queue stay there until the next call.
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
