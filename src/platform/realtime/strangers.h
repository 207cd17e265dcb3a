#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <unordered_map>

#include "platform/realtime/realtime_host.h"

namespace Pellix::inline Platform {

/// The part of a connection's state that UDP and TCP share.
class RealtimeLine : public RealtimeConnection {
 public:
  /// The peer's IPv4 address; 0 while there is no peer.
  uint32_t Host = 0;
  /// Later connections have higher numbers.
  uint64_t Number = 0;
  bool IsClosing = false;
};

/// The connection to drop after `newcomer` was accepted, or null. If the newcomer's address now has
/// more than `options.MaxStrangers` untrusted connections, the oldest of these is dropped. Else, if
/// there are more than `options.MaxConnections` in all, it is the oldest untrusted connection of
/// the address that has the most. Closing connections count as untrusted. `lines` has all
/// connections, the newcomer's too; `get_line` makes a `RealtimeLine&` of an element.
RealtimeLine* FindSurplusStranger(auto& lines, auto get_line, const RealtimeLine& newcomer,
                                  const RealtimeOptions& options) {
  struct Strangers {
    size_t Count = 0;
    RealtimeLine* Oldest = nullptr;
  };
  std::unordered_map<uint32_t, Strangers> by_host;
  size_t count = 0;
  for (auto& element : lines) {
    RealtimeLine& line = get_line(element);
    if (line.Host == 0) continue;
    count++;
    // A peer that ignores the request to close could otherwise keep its slot until the time-out.
    if (line.IsTrusted && !line.IsClosing) continue;
    Strangers& strangers = by_host[line.Host];
    strangers.Count++;
    if (!strangers.Oldest || line.Number < strangers.Oldest->Number) strangers.Oldest = &line;
  }
  const Strangers& own = by_host[newcomer.Host];
  if (own.Count > options.MaxStrangers) return own.Oldest;
  if (count <= options.MaxConnections) return nullptr;
  const auto get_count = [](const auto& entry) { return entry.second.Count; };
  return std::ranges::max_element(by_host, {}, get_count)->second.Oldest;
}

}  // namespace Pellix::inline Platform
