#pragma once

#include <map>
#include <mutex>
#include <string>

#include "core/vantor.h"
#include "platform/system/clock.h"

namespace Vantor {

/// Rooms of battle servers that nobody has ordered: somebody has started them by hand. They get the
/// next matches. For any thread.
class WaitingServers {
 public:
  void Set(const std::string& room, bool is_there);
  /// One that waits no longer then; empty if there is none. Those that have waited for so many
  /// seconds soon give up.
  std::string Take(int max_seconds);

 private:
  std::mutex mutex_;
  /// Since when they wait.
  std::map<std::string, Stopwatch> rooms_;
};

}  // namespace Vantor
