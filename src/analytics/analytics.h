#pragma once

#include <cstdint>
#include <exception>
#include <optional>
#include <string_view>

#include "analytics/kpi_id.h"
#include "analytics/profiler_ids.h"

namespace Vantor {

/// The game's measurements and reports. Off before the game's start-up, which most tests omit.
struct Analytics {
  /// Begins to measure a span of time, which replaces an earlier one of this id.
  static void BeginRegion(ProfilerRegionId id);
  /// Ends the region, and sends its KPI record if `kpi_list.inc` marks the record with `AtEndOf`.
  /// Returns the region's length in seconds; none if it wasn't measured.
  static std::optional<float> EndRegion(ProfilerRegionId id);
  /// Ends the region two frames from now, so that it includes the first picture of a screen.
  static void EndRegionDelayed(ProfilerRegionId id);

  // Frames are sampled between these calls. `EndCapture` sends no records: the caller must.
  static void BeginCapture(ProfilerContextId id);
  static void EndCapture(ProfilerContextId id);

  /// Measures the memory in use. Slow: not for every frame.
  static void MarkMemory(ProfilerMarkerId id);
  /// Calls `MarkMemory` after `delay` seconds of real time.
  static void TakeTotalMemorySnapshotDelayed(ProfilerMarkerId id, float delay = 0.5F);
  static void MarkBattery(ProfilerMarkerId id);

  /// Sends a record that computes its own value, or has none.
  static void LogKpi(KpiId id);
  static void LogKpi(KpiId id, std::string_view value);
  static void LogKpi(KpiId id, int64_t value);
  /// Whether battery and network records that did not get through are sent again.
  static void SetKpiTimerEnabled(bool is_enabled);
  static void LogDeviceQualityInfo();
  /// Rates the game's speed after the first battle since the start-up or since a change of the
  /// graphics settings. If it is too low, the next start may offer simpler graphics.
  static void LogPerformanceBenchmark(bool is_campaign_battle);

  /// Reports a step of the funnel through a new player's first match in the arena.
  static void LogMissionFueEvent(int step_number, const char* step_name, const char* message = "");

  /// Sends an exception that the game has handled to the crash reports.
  static void LogHandledException(const std::exception& exception);
};

}  // namespace Vantor
