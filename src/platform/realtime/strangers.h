#pragma once

#include <cstddef>
#include <cstdint>

#include "platform/realtime/realtime_host.h"

namespace Pellix::inline Platform {

/// The part of a connection's state that both protocols share.
class RealtimeLine : public RealtimeConnection {
 public:
  /// The peer's IPv4 address; 0 while there is no peer.
  uint32_t Host = 0;
  /// Later connections have higher numbers.
  uint64_t Number = 0;
  bool IsClosing = false;
};

/// The connection to drop so that the newcomer's address has no more than `most` untrusted ones:
/// the oldest of these, or null. `lines` has all connections, the newcomer's too; `get_line` makes
/// a `RealtimeLine&` of an element.
RealtimeLine* FindSurplusStranger(auto& lines, auto get_line, const RealtimeLine& newcomer,
                                  size_t most) {
  RealtimeLine* oldest = nullptr;
  size_t count = 0;
  for (auto& element : lines) {
    RealtimeLine& line = get_line(element);
    // A peer that ignores the request to close could otherwise keep its slot until the time-out.
    if (line.Host != newcomer.Host || (line.IsTrusted && !line.IsClosing)) continue;
    count++;
    if (!oldest || line.Number < oldest->Number) oldest = &line;
  }
  return count > most ? oldest : nullptr;
}

}  // namespace Pellix::inline Platform
