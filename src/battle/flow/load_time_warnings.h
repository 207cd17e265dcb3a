#pragma once

#include "core/host/timers.h"
#include "core/logging/debug.h"
#include "core/vantor.h"
#include "platform/system/clock.h"

namespace Vantor {

/// Logs a few warnings if this object exists for longer than a battle should take to load.
class LoadTimeWarnings {
 public:
  // Times are real seconds.
  static constexpr float LOAD_WARNING_MESSAGE_TIME = 40;
  static constexpr float LOAD_WARNING_MESSAGE_FREQUENCY = 10;
  static constexpr int LOAD_WARNING_MESSAGE_COUNT_MAXIMUM = 5;

  LoadTimeWarnings() {
    timer_.Start(LOAD_WARNING_MESSAGE_TIME, [this] { Warn(); });
  }

 private:
  void Warn() {
    Debug::LogWarningFormat(
        "[BattleManager]: Loading time is greater than expected. Elapsed seconds: {0}",
        Clock::GetRealTime() - start_time_);
    if (++count_ == LOAD_WARNING_MESSAGE_COUNT_MAXIMUM) return;
    timer_.Start(LOAD_WARNING_MESSAGE_FREQUENCY, [this] { Warn(); });
  }

  const float start_time_ = Clock::GetRealTime();
  int count_ = 0;
  TrueTimer timer_;
};

}  // namespace Vantor
