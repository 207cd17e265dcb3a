#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <utility>

#include "core/host/timers.h"
#include "player_meta/player_meta_utils.h"

namespace Vantor {

/// Calls back once the backend's clock has reached a time, and never before: each reply can set our
/// estimate of that clock back, and timers reach only a few days ahead. `Timer` counts seconds.
template <class Timer>
class BackendAlarm {
 public:
  /// `time` in milliseconds since 1970. One that is past calls back in the next frame.
  void Start(int64_t time, std::function<void()> callback) {
    time_ = time;
    callback_ = std::move(callback);
    Wait();
  }
  void Stop() { timer_.Stop(); }

 private:
  static constexpr int64_t LONGEST_WAIT_SECONDS = 3600;

  void Wait() {
    const int64_t seconds = (time_ - PlayerMetaUtils::GetTime() + 999) / 1000;
    timer_.Start(static_cast<float>(std::clamp<int64_t>(seconds, 0, LONGEST_WAIT_SECONDS)), [this] {
      if (PlayerMetaUtils::GetTime() < time_) return Wait();
      std::exchange(callback_, {})();
    });
  }

  int64_t time_ = 0;
  std::function<void()> callback_;
  Timer timer_;
};

}  // namespace Vantor
