#pragma once

#include <cstdint>

#include "camera_input/overlays/fps_monitor.h"
#include "core/host/timers.h"
#include "core/logging/log_appender.h"
#include "game/event_observers.h"

namespace Vantor {

/// Until its destruction, reports frame rate and memory use to `logger`. Intervals are measured in
/// the client simulation's time, and the frame rate during wipes is left out.
class ClientPerformanceAnalyticsManager final : private IFPSMonitorObserver {
 public:
  static constexpr const char* METRIC_FPS = "FPS";
  static constexpr uint32_t FPS_INTERVAL_MS = 5000;
  static constexpr uint32_t MEMORY_INTERVAL_MS = 10'000;

  /// `logger` and `monitor` must outlive this.
  ClientPerformanceAnalyticsManager(ILogMetrics& logger, FPSMonitor& monitor);

 private:
  void OnFPSUpdate(float current_fps, float /*average_fps*/, int /*frame_peak*/) override {
    current_fps_ = current_fps;
  }
  void RestartFpsInterval();
  void LogMetricData(const char* type, std::string_view metric, int32_t value);

  ILogMetrics& logger_;
  float current_fps_ = 0;
  bool is_wipe_active_ = false;
  SimTimer fps_interval_;
  SimTimer memory_interval_;
  Subscription fps_updates_;
  EventObservers events_;
};

}  // namespace Vantor
