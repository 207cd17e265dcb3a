#include <algorithm>
#include <cstdio>
#include <cstring>
#include <map>
#include <vector>

#include "compare.h"

namespace Pellix {
namespace {

struct Row {
  std::string Subject;
  std::string Reference;  // Empty if `Limit` replaces it.
  double Limit = 0;
};
std::vector<Row> rows;

benchmark::internal::Benchmark* Register(const std::string& name, const Measured& measure) {
  // Errors are reported under the benchmark's name, and the other benchmarks still run.
  return benchmark::RegisterBenchmark(name.c_str(), [measure](benchmark::State& state) {
    try {
      measure(state);
    } catch (const std::exception& failure) {
      state.SkipWithError(failure.what());
    }
  });
}

/// Collects the times, and prints them when all are there.
class Gatherer : public benchmark::BenchmarkReporter {
 public:
  /// `is_busy`: the machine has other work, so CPU time counts if it is the shorter one, except for
  /// benchmarks that measure themselves: some only wait for others, which takes no CPU time.
  explicit Gatherer(bool is_busy) : is_busy_(is_busy) {}

  bool ReportContext(const Context&) override { return true; }
  void ReportRuns(const std::vector<Run>& runs) override {
    for (const Run& run : runs) {
      if (run.run_type != Run::RT_Iteration) continue;
      if (run.error_occurred) {
        std::printf("%s: %s\n", run.run_name.function_name.c_str(), run.error_message.c_str());
        has_failed_ = true;
        continue;
      }
      double& best = nanoseconds_[run.run_name.function_name];
      const bool measures_itself = run.run_name.time_type == "manual_time";
      const double time = is_busy_ && !measures_itself
                              ? std::min(run.GetAdjustedRealTime(), run.GetAdjustedCPUTime())
                              : run.GetAdjustedRealTime();
      if (best == 0 || time < best) best = time;
      labels_[run.run_name.function_name] = run.report_label;
    }
  }

  /// False if something could not be measured, or took more than `slack` times its limit.
  bool Print(double slack) {
    bool is_within_limits = true;
    std::printf("%-48s %12s  %s\n", "", "time", "against");
    for (const Row& row : rows) {
      const double time = nanoseconds_[row.Subject];
      if (time == 0) continue;  // Left out by a filter, or failed.
      std::printf("%-48s %9.3f µs  ", row.Subject.c_str(), time / 1000);
      if (row.Reference.empty()) {
        const bool is_within = time / 1000 <= row.Limit;
        is_within_limits = is_within_limits && time / 1000 <= row.Limit * slack;
        std::printf("%s a limit of %.0f µs", is_within ? "within" : "ABOVE", row.Limit);
        const std::string& label = labels_[row.Subject];
        std::printf("%s%s\n", label.empty() ? "" : ", ", label.c_str());
      } else {
        std::printf("%.2f × %s\n", time / nanoseconds_[row.Reference], row.Reference.c_str());
      }
    }
    return is_within_limits && !has_failed_;
  }

 private:
  std::map<std::string, double> nanoseconds_;
  std::map<std::string, std::string> labels_;
  const bool is_busy_;
  bool has_failed_ = false;
};

}  // namespace

void Compare(const std::string& subject, const Measured& measure, const std::string& reference,
             const Measured& measure_reference) {
  rows.push_back({subject, reference});
  Register(subject, measure);
  Register(reference, measure_reference);
}

void Limit(const std::string& subject, double microseconds, const Measured& measure) {
  rows.push_back({subject, "", microseconds});
  Register(subject, measure);
}

void LimitLongest(const std::string& subject, double microseconds,
                  const std::function<double()>& measure) {
  rows.push_back({subject, "", microseconds});
  Register(subject,
           [measure](benchmark::State& state) {
             for ([[maybe_unused]] const auto _ : state) state.SetIterationTime(measure());
           })
      ->UseManualTime()
      ->Iterations(1);
}

}  // namespace Pellix

/// "--quick" measures briefly: enough to see that everything runs. It only fails on errors or far
/// above a limit, since the machines that check changes are busy.
int main(int count, char** arguments) {
  std::vector<char*> options(arguments, arguments + count);
  char min_time[] = "--benchmark_min_time=0.01";
  char repetitions[] = "--benchmark_repetitions=3";
  const bool is_quick = count > 1 && std::strcmp(arguments[1], "--quick") == 0;
  if (is_quick) options[1] = min_time;
  options.push_back(repetitions);
  count = static_cast<int>(options.size());
  benchmark::Initialize(&count, options.data());
  if (benchmark::ReportUnrecognizedArguments(count, options.data())) return 2;

  Pellix::RegisterAccountBenchmarks();
  Pellix::RegisterAllianceBenchmarks();
  Pellix::RegisterAssetsBenchmarks();
  Pellix::RegisterBackendBenchmarks();
  Pellix::RegisterBattleBenchmarks();
  Pellix::RegisterNetworkBenchmarks();
  Pellix::RegisterPlatformBenchmarks();
  Pellix::RegisterShapeBenchmarks();
  Pellix::RegisterRelayBenchmarks();
  Pellix::RegisterRenderingBenchmarks();
  Pellix::RegisterCoreBenchmarks();
  Pellix::RegisterContentBenchmarks();
  Pellix::RegisterEntitiesBenchmarks();
  Pellix::RegisterFightBenchmarks();
  Pellix::RegisterHomeBenchmarks();
  Pellix::RegisterJsonBenchmarks();
  Pellix::RegisterSupportBenchmarks();
  Pellix::RegisterZonesBenchmarks();
  Pellix::RegisterScriptBenchmarks();
  Pellix::RegisterUiBenchmarks();
  Pellix::Gatherer gatherer(/*is_busy=*/is_quick);
  benchmark::RunSpecifiedBenchmarks(&gatherer);
  return gatherer.Print(is_quick ? 5 : 1) ? 0 : 1;
}
