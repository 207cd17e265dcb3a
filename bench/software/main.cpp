// Performance without a graphics card: the busiest moment of the last mission at the lowest
// quality, rendered in software. Fails below 30 frames a second. Needs an idle machine.

#include <epoxy/gl.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <numeric>
#include <vector>

#include "../last_fight.h"
#include "battle/flow/server_figures.h"
#include "platform/rendering/graphics_device.h"
#include "platform/rendering/screen.h"
#include "testing/picture_application.h"

namespace {

constexpr int kFrames = 300;
constexpr double kFramesASecond = 30;

double GetRealSeconds() {
  return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

bool Measure() {
  // The default model of tests gets the best quality; this one gets the lowest, as machines with a
  // software driver do.
  Vantor::LastFight fight("vexmoor pocket");
  std::vector<double> frames(kFrames);
  const double cpu_start = Vantor::ServerFigures::GetCpuSeconds();
  for (double& frame : frames) {
    const double start = GetRealSeconds();
    fight.Step(1 / kFramesASecond);
    glFinish();
    frame = GetRealSeconds() - start;
  }
  const double cpu = Vantor::ServerFigures::GetCpuSeconds() - cpu_start;
  const double total = std::accumulate(frames.begin(), frames.end(), 0.0);
  std::ranges::sort(frames);
  std::printf(
      "%s, %d x %d: %.1f frames a second; half of them within %.1f ms, 99 of 100 within %.1f ms; "
      "%.1f ms of CPU each, on %.1f cores\nSee %s\n",
      Pellix::GraphicsDevice::Get().Name.c_str(), Pellix::Screen::GetWidth(),
      Pellix::Screen::GetHeight(), kFrames / total, frames[kFrames / 2] * 1000,
      frames[kFrames * 99 / 100] * 1000, cpu / kFrames * 1000, cpu / total,
      Pellix::SavePicture(Pellix::ReadScreen(), "software").c_str());
  return kFrames / total >= kFramesASecond;
}

}  // namespace

int main() {
  try {
    return Measure() ? 0 : 1;
  } catch (const std::exception& failure) {
    std::fprintf(stderr, "%s\n", failure.what());
    return 2;
  }
}
