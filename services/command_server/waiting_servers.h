#pragma once

#include <map>
#include <mutex>
#include <string>

#include "core/vantor.h"
#include "platform/system/clock.h"

namespace Vantor {

/// The rooms of battle servers that were started manually and wait for players. New matches use
/// these servers first. Thread-safe.
class WaitingServers {
 public:
  void Set(const std::string& room, bool is_there);
  /// Removes and returns the room of a server that has waited for less than `max_seconds`. Empty if
  /// there is none.
  std::string Take(int max_seconds);

 private:
  std::mutex mutex_;
  /// The time since each server has entered its room.
  std::map<std::string, Stopwatch> rooms_;
};

}  // namespace Vantor
