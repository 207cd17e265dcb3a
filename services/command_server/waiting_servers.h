#pragma once

#include <map>
#include <mutex>
#include <string>

#include "core/vantor.h"
#include "platform/system/clock.h"

namespace Vantor {

/// Rooms of battle servers that were started manually. They get the next matches. For any thread.
class WaitingServers {
 public:
  void Set(const std::string& room, bool is_there);
  /// Takes a room that has waited less than `max_seconds`, as others soon time out; empty if there
  /// is none.
  std::string Take(int max_seconds);

 private:
  std::mutex mutex_;
  /// Since when they wait.
  std::map<std::string, Stopwatch> rooms_;
};

}  // namespace Vantor
