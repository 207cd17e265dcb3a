#pragma once

#include <cstdint>
#include <exception>
#include <optional>
#include <string_view>

#include "analytics/kpi_id.h"
#include "analytics/profiler_ids.h"

namespace Vantor {

/// The game's measurements and reports. Does nothing if the start-up has not run, as in most tests.
struct Analytics {
  /// Replaces an earlier region of this id.
  static void BeginRegion(ProfilerRegionId id);
  /// Sends the region's record, if it has one. Its seconds; none if it was never begun.
  static std::optional<float> EndRegion(ProfilerRegionId id);
  /// Two frames from now, so that it counts the first picture of what has just been shown.
  static void EndRegionDelayed(ProfilerRegionId id);

  // Frames are sampled in between. Whoever ends a capture sends its records.
  static void BeginCapture(ProfilerContextId id);
  static void EndCapture(ProfilerContextId id);

  /// Slow: not for every frame.
  static void MarkMemory(ProfilerMarkerId id);
  /// After seconds of real time.
  static void TakeTotalMemorySnapshotDelayed(ProfilerMarkerId id, float delay = 0.5F);
  static void MarkBattery(ProfilerMarkerId id);

  /// The record computes its own value, if it has one.
  static void LogKpi(KpiId id);
  static void LogKpi(KpiId id, std::string_view value);
  static void LogKpi(KpiId id, int64_t value);
  /// Whether records of battery and network that did not get through are offered again.
  static void SetKpiTimerEnabled(bool is_enabled);
  static void LogDeviceQualityInfo();
  /// At the end of a battle; only the first of a run counts. Where battles are too slow, the next
  /// start offers simpler graphics.
  static void LogPerformanceBenchmark(bool is_campaign_battle);

  /// A step of the funnel that leads new players through their first match in the arena.
  static void LogMissionFueEvent(int step_number, const char* step_name, const char* message = "");

  /// Sends an exception that the game has handled to the crash reports.
  static void LogHandledException(const std::exception& exception);
};

}  // namespace Vantor
