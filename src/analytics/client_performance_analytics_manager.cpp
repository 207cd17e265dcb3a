/*
 * Sends the frame rate and the heap size as histogram metrics, each from its own repeating timer.
 * The monitor pushes its readings into `current_fps_`, and the frame rate timer later reports only
 * the latest of them. Wipe and game state events start that timer anew, so that a report comes a
 * full interval after the change.
 */
#include "analytics/client_performance_analytics_manager.h"

#include "platform/math/numbers.h"
#include "platform/system/memory.h"
#include "platform/text/format.h"

namespace Vantor {

ClientPerformanceAnalyticsManager::ClientPerformanceAnalyticsManager(ILogMetrics& logger,
                                                                     FPSMonitor& monitor)
    : logger_(logger), fps_updates_(monitor.RegisterObserver(this)) {
  RestartFpsInterval();
  memory_interval_.StartRepeating(MEMORY_INTERVAL_MS, [this] {
    LogMetricData(LogMetricTypes::Memory, "Allocated",
                  Numbers::ToInt32(static_cast<double>(Memory::GetHeapBytes())));
  });
  for (const EventId id : {EventId::WipeOutStarted, EventId::ScriptWipeStarted,
                           EventId::WipeInStarted, EventId::ScriptWipeCompleted}) {
    events_.OnClient(id, [this, id] {
      // The two start events set the flag and the other two clear it, so reports can resume as
      // soon as `WipeInStarted` arrives.
      is_wipe_active_ = id == EventId::WipeOutStarted || id == EventId::ScriptWipeStarted;
      RestartFpsInterval();
    });
  }
  events_.OnClient(EventId::GameStateChanged, [this] { RestartFpsInterval(); });
}

void ClientPerformanceAnalyticsManager::RestartFpsInterval() {
  fps_interval_.StartRepeating(FPS_INTERVAL_MS, [this] {
    if (is_wipe_active_) return;
    LogMetricData(LogMetricTypes::Rendering, METRIC_FPS, Numbers::ToInt32(current_fps_));
  });
}

void ClientPerformanceAnalyticsManager::LogMetricData(const char* type, std::string_view metric,
                                                      int32_t value) {
  // Nothing was measured.
  if (value <= 0) return;
  logger_.LogMetric(LogMetricCategory::Histogram, type, Format("{0}_Android", metric), value);
}

}  // namespace Vantor
