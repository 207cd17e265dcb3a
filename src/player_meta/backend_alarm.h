#pragma once

#include <cstdint>
#include <functional>

#include "core/host/timers.h"
#include "core/vantor.h"

namespace Vantor {

/// Calls back once the backend's clock has reached a time, never earlier. A plain timer reaches
/// only a few days ahead, and replies can set our estimate of that clock back. Uses real time,
/// since the view's clock can fall behind.
class BackendAlarm {
 public:
  /// `time`: milliseconds since 1970. Even for a past time, it never calls back inside `Start`.
  void Start(int64_t time, std::function<void()> callback);
  void Stop() { timer_.Stop(); }

 private:
  void Wait();

  int64_t time_ = 0;
  std::function<void()> callback_;
  TrueTimer timer_;
};

}  // namespace Vantor
