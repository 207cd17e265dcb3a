#pragma once

#include <optional>

#include "analytics/device_profilers.h"
#include "analytics/vantor_profiler.h"

namespace Pellix {
class ContentDatabase;
}

namespace Vantor {

/// The performance so far, rated by the targets and weights of the sheet `PerfBenchmark`. A
/// normalized score is 1 if all targets are just met.
struct PerformanceBenchmark {
  float TotalFpsScore = 0;
  float TotalMemoryScore = 0;
  float NormalizedFpsScore = 0;
  float NormalizedMemoryScore = 0;

  /// Ignores frame rates that have not been measured yet. None if all are missing.
  static std::optional<PerformanceBenchmark> Calculate(const Pellix::ContentDatabase& content,
                                                       const VantorProfiler& profiler,
                                                       bool is_campaign_battle);
};

}  // namespace Vantor
