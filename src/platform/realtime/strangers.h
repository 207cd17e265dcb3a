#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <iterator>
#include <map>
#include <utility>
#include <vector>

#include "platform/realtime/realtime_host.h"

namespace Pellix::inline Platform {

/// The part of a connection's state that UDP and TCP share.
class RealtimeLine : public RealtimeConnection {
 public:
  /// On a server: the client's IPv4 address, or 0 while no client is connected.
  uint32_t Host = 0;
  /// Later connections have higher numbers.
  uint64_t Number = 0;
  bool IsClosing = false;
};

/// An iterator to the connection to drop when there are too many: of the address that has the most,
/// the one with the lowest number. `get_line` turns an element into a reference to an object with
/// the members `Host` and `Number`.
auto FindSurplus(auto& connections, auto get_line) {
  std::map<decltype(get_line(*std::begin(connections)).Host), int64_t> counts;
  for (auto& element : connections) counts[get_line(element).Host]++;
  return std::ranges::min_element(connections, {}, [&](auto& element) {
    return std::pair(-counts[get_line(element).Host], get_line(element).Number);
  });
}

/// The connection to drop after `newcomer` was accepted, or null. If the newcomer's address now has
/// more than `options.MaxStrangers` untrusted connections, it is the oldest of these. Else, if
/// there are more than `options.MaxConnections` in all, it is the oldest untrusted connection of
/// the address with most of these. Closing connections count as untrusted. `lines` has all
/// connections, including `newcomer`; `get_line` gets the `RealtimeLine&` of an element.
RealtimeLine* FindSurplusStranger(auto& lines, auto get_line, const RealtimeLine& newcomer,
                                  const RealtimeOptions& options) {
  std::vector<RealtimeLine*> strangers;
  std::vector<RealtimeLine*> of_newcomer;
  size_t count = 0;
  for (auto& element : lines) {
    RealtimeLine& line = get_line(element);
    if (line.Host == 0) continue;
    count++;
    // A peer that ignores the request to close could otherwise keep its slot until the time-out.
    if (line.IsTrusted && !line.IsClosing) continue;
    strangers.push_back(&line);
    if (line.Host == newcomer.Host) of_newcomer.push_back(&line);
  }
  const bool has_too_many = of_newcomer.size() > options.MaxStrangers;
  if (!has_too_many && count <= options.MaxConnections) return nullptr;
  return *FindSurplus(has_too_many ? of_newcomer : strangers,
                      [](RealtimeLine* line) -> RealtimeLine& { return *line; });
}

}  // namespace Pellix::inline Platform
