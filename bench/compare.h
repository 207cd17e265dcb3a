#pragma once

#include <benchmark/benchmark.h>

#include <ctime>
#include <functional>
#include <string>

namespace Pellix {

using Measured = std::function<void(benchmark::State&)>;

/// Reports `subject` as a multiple of the time that `reference` takes in the same run: machines are
/// noisy, ratios less so.
void Compare(const std::string& subject, const Measured& measure, const std::string& reference,
             const Measured& measure_reference);

/// Fails the run if `subject` takes longer than `microseconds`, or with "--quick" five times that.
/// The label that `measure` sets is printed as well.
void Limit(const std::string& subject, double microseconds, const Measured& measure);

/// Like `Limit`, for a benchmark that measures itself: `measure` returns seconds, or throws an
/// exception if it fails.
void LimitLongest(const std::string& subject, double microseconds,
                  const std::function<double()>& measure);

/// CPU time of this thread, so that other work on the machine doesn't count.
inline double GetThreadSeconds() {
  timespec time{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) + 1e-9 * static_cast<double>(time.tv_nsec);
}

// Each `*_bench.cpp` defines one of these functions.
void RegisterAccountBenchmarks();
void RegisterAllianceBenchmarks();
void RegisterAssetsBenchmarks();
void RegisterBackendBenchmarks();
void RegisterBattleBenchmarks();
void RegisterNetworkBenchmarks();
void RegisterPlatformBenchmarks();
void RegisterShapeBenchmarks();
void RegisterRelayBenchmarks();
void RegisterRenderingBenchmarks();
void RegisterCoreBenchmarks();
void RegisterContentBenchmarks();
void RegisterEntitiesBenchmarks();
void RegisterFightBenchmarks();
void RegisterHomeBenchmarks();
void RegisterJsonBenchmarks();
void RegisterSupportBenchmarks();
void RegisterZonesBenchmarks();
void RegisterScriptBenchmarks();
void RegisterUiBenchmarks();

}  // namespace Pellix
