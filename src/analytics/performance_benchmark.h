#pragma once

#include <optional>

#include "analytics/device_profilers.h"
#include "analytics/vantor_profiler.h"

namespace Pellix {
class ContentDatabase;
}

namespace Vantor {

/// How well this run has gone on this device so far, by the targets and weights of the sheet
/// `PerfBenchmark`. A normalized score is 1 where all targets are met.
struct PerformanceBenchmark {
  float TotalFpsScore = 0;
  float TotalMemoryScore = 0;
  float NormalizedFpsScore = 0;
  float NormalizedMemoryScore = 0;

  /// What has not been measured yet does not count; none if that is all.
  static std::optional<PerformanceBenchmark> Calculate(const Pellix::ContentDatabase& content,
                                                       const VantorProfiler& profiler,
                                                       bool is_campaign_battle);
};

}  // namespace Vantor
