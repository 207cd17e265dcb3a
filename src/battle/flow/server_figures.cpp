#include "battle/flow/server_figures.h"

#include <sys/resource.h>

#include <algorithm>
#include <cstdio>
#include <fstream>
#include <numeric>

#include "core/host/service.h"
#include "core/time/sim_time_engine.h"
#include "platform/system/clock.h"
#include "platform/text/format.h"

namespace Vantor {

static rusage GetUsage() {
  rusage usage{};
  getrusage(RUSAGE_SELF, &usage);
  return usage;
}

/// The peak memory so far. The value of `getrusage` would include that of the parent process.
static int GetPeakMegabytes() {
  std::ifstream status("/proc/self/status");
  for (std::string line; std::getline(status, line);) {
    int kilobytes = 0;
    if (std::sscanf(line.c_str(), "VmHWM: %d", &kilobytes) == 1) return kilobytes / 1024;
  }
  return 0;
}

double ServerFigures::GetCpuSeconds() {
  const rusage usage = GetUsage();
  const auto seconds = [](const timeval& time) {
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_usec) * 1e-6;
  };
  return seconds(usage.ru_utime) + seconds(usage.ru_stime);
}

ServerFigures::ServerFigures()
    : cpu_at_start_(GetCpuSeconds()), time_at_start_(Clock::GetRealTime()) {
  const SimScope in_server(true);
  Service::GetSim().GetSimTime().OnStepTaken = [this](float milliseconds) {
    steps_.push_back(milliseconds);
  };
}

ServerFigures::~ServerFigures() {
  const SimScope in_server(true);
  Service::GetSim().GetSimTime().OnStepTaken = nullptr;
}

std::string ServerFigures::ToText() {
  if (steps_.empty()) return "no steps";
  const float sum = std::accumulate(steps_.begin(), steps_.end(), 0.0F);
  const auto slow = steps_.begin() + static_cast<ptrdiff_t>(steps_.size() * 99 / 100);
  std::nth_element(steps_.begin(), slow, steps_.end());
  return Format(
      "steps {0}, mean {1:F3} ms, 99 % {2:F3} ms, cpu {3:F2} s in {4:F0} s, memory {5} MB",
      steps_.size(), sum / static_cast<float>(steps_.size()), *slow,
      GetCpuSeconds() - cpu_at_start_, Clock::GetRealTime() - time_at_start_, GetPeakMegabytes());
}

}  // namespace Vantor
