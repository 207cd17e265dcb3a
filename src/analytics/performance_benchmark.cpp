/*
 * Rates the device's performance from the profiler's first captures of three menu screens and a
 * battle, and from the memory used at the battle's end. Each value is weighted by its row in the
 * content. The total scores use the measured values themselves, the normalised ones compare them
 * with the row's target. Frame rates and choppiness share one sum, which is scaled up if some were
 * not measured; memory is scored apart.
 */
#include "analytics/performance_benchmark.h"

#include "content/content_database.h"
#include "content/schema/device_sheets.h"
#include "core/utils/math_utils.h"

namespace Vantor {
namespace {

/// The sample from the first capture of this screen or battle; null if there is none.
const ProfilerAccumulator* FindFirstSample(const VantorProfiler& profiler,
                                           ProfilerContextId context, ProfilerAccumulatorId id) {
  const auto* captures = profiler.FindCompletedCaptureContextsById(context);
  return captures ? captures->First.FindSample(id) : nullptr;
}

}  // namespace

std::optional<PerformanceBenchmark> PerformanceBenchmark::Calculate(const ContentDatabase& content,
                                                                    const VantorProfiler& profiler,
                                                                    bool is_campaign_battle) {
  using enum ProfilerContextId;
  const ProfilerContextId battle = is_campaign_battle ? PveBattle : PvpBattle;
  const auto get_target = [&](const char* row) {
    return content.GetFloat(row, PerfBenchmarkColumnId::Target, 0);
  };
  const auto get_weight = [&](const char* row) {
    return content.GetFloat(row, PerfBenchmarkColumnId::Weight, 0);
  };

  PerformanceBenchmark scores;
  float missing_weight = 0;
  // A value that was not measured leaves its weight to the other values.
  const auto add = [&](const char* row, float measured, auto&& get_points, auto&& get_share) {
    // With a weight of 0.25, a target of 60 and 45 frames per second, the total grows by 11.25 and
    // the normalised score by 0.25 * 0.75 = 0.1875.
    const float weight = get_weight(row);
    if (MathUtils::IsZero(measured)) {
      missing_weight += weight;
      return;
    }
    scores.TotalFpsScore += weight * get_points(measured);
    scores.NormalizedFpsScore += weight * get_share(measured, get_target(row));
  };

  const auto add_rate = [&](const char* row, ProfilerContextId context) {
    const auto* rate = FindFirstSample(profiler, context, ProfilerAccumulatorId::Framerate);
    // A missing sample counts as 0, which `add` treats as not measured. Without a positive target
    // the share is 1, which avoids a division by zero.
    add(
        row, rate ? rate->Mean : 0, [](float fps) { return fps; },
        [](float fps, float target) { return target > 0 ? fps / target : 1; });
  };
  add_rate("UITitleFPS", MainMenu);
  add_rate("UICharacterCollectionFPS", CharCollection);
  add_rate("UICharacterDetailFPS", CharCollectionDetail);
  add_rate(is_campaign_battle ? "CampaignMissionFPS" : "PvPBattleFPS", battle);

  const auto* rates = FindFirstSample(profiler, battle, ProfilerAccumulatorId::FrameChoppiness);
  // Here lower is better. A variation of 20 percent gives 0.3 * 80 = 24 points; with a target of
  // 10 its share is -10 / 90 + 1, about 0.89. Meeting the target exactly gives 1.
  add(
      is_campaign_battle ? "CampaignMissionFlux" : "PvPBattleFlux",
      rates ? rates->CoefficientOfVariation() * 100 : 0,
      [](float flux) { return 0.3F * (100 - flux); },
      [](float flux, float target) { return (target - flux) / (100 - target) + 1; });

  // Dividing by the weight that is left takes the five weights to add up to 1: with 0.2 missing, a
  // sum of 40 becomes 50. If nothing was measured there is nothing to divide by, and rounding may
  // leave the sum of missing weights just below 1, hence the second check.
  if (missing_weight >= 1 || MathUtils::IsZero(1 - missing_weight)) return std::nullopt;
  scores.TotalFpsScore /= 1 - missing_weight;
  scores.NormalizedFpsScore /= 1 - missing_weight;

  constexpr const char* kMemory = "PercentTargetMemoryUsed";
  const auto* memory = profiler.FindMarkersById(ProfilerMarkerId::BattleEndMemory);
  const auto used = static_cast<float>(
      memory ? MemoryProfiler::GetTargetUsedMemoryPercentage(memory->First.Value) : 0);
  // The less memory is used, the higher the score: 60 percent leaves 0.4 of the weight, and
  // anything above 100 makes it negative.
  scores.TotalMemoryScore = get_weight(kMemory) * (1 - used / 100);
  // 0 after the first battle: its memory is measured only later, when the player leaves it.
  if (used > 0) {
    // The target is a fraction, `used` a percentage. A target of 0.8 with 80 percent used gives
    // exactly the weight, with 40 percent twice as much.
    scores.NormalizedMemoryScore = get_weight(kMemory) * get_target(kMemory) * 100 / used;
  }
  return scores;
}

}  // namespace Vantor
