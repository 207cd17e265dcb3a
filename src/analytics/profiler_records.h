#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <limits>
#include <optional>

#include "analytics/profiler_ids.h"

namespace Vantor {

/// A measured span of real time, in seconds.
struct ProfilerRegion {
  float StartSec = 0;
  std::optional<float> EndSec = {};
  float BackgroundSec = 0;

  /// 0 until the region has ended.
  float CalculateRange() const { return EndSec ? *EndSec - StartSec - BackgroundSec : 0; }
};

struct ProfilerMarker {
  float TimeSec = 0;
  float Value = 0;  // Megabytes of memory, or percent of the battery.
};

enum class ProfilerAccumulatorId { Framerate, FrameChoppiness, TransportBandwidth, BatteryPercent };

/// Statistics that are updated with each sample, without keeping the samples.
struct ProfilerAccumulator {
  uint32_t Count = 0;
  float Mean = 0;
  float M2 = 0;  // The sum of squared deviations from the mean.
  float Max = -std::numeric_limits<float>::infinity();
  float Min = std::numeric_limits<float>::infinity();

  void Accumulate(float value) {
    const float delta = value - Mean;
    Mean += delta / static_cast<float>(++Count);
    M2 += delta * (value - Mean);
    Max = std::max(Max, value);
    Min = std::min(Min, value);
  }
  float Variance() const { return Count < 2 ? 0 : M2 / static_cast<float>(Count - 1); }
  float StandardDeviation() const { return std::sqrt(Variance()); }
  float CoefficientOfVariation() const { return Mean > 0 ? StandardDeviation() / Mean : 0; }
};

/// The samples from one screen or battle.
class ProfilerCaptureContext {
 public:
  void AccumulateSample(ProfilerAccumulatorId id, float value) {
    accumulators_[static_cast<size_t>(id)].Accumulate(value);
  }
  /// Null without a sample.
  const ProfilerAccumulator* FindSample(ProfilerAccumulatorId id) const {
    const ProfilerAccumulator& found = accumulators_[static_cast<size_t>(id)];
    return found.Count > 0 ? &found : nullptr;
  }

 private:
  std::array<ProfilerAccumulator, static_cast<size_t>(ProfilerAccumulatorId::BatteryPercent) + 1>
      accumulators_;
};

/// The first and last record of a series. No others are read, and keeping all would take more
/// memory with every screen of a long run.
template <class Record>
struct FirstAndLast {
  Record First;
  Record Last;
};

}  // namespace Vantor
