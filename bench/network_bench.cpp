/*
 * Times the server's part of a running match and reports the traffic to one device. The match is
 * stepped until the fight is under way. Then each pass steps the server, the room and the device
 * in turn, with the clock stopped for the last two.
 */
#include "compare.h"
#include "platform/text/format.h"
#include "testing/test_match.h"

namespace Vantor {
namespace {

/// Two heroes and eight troops fight, while four heroes wait on the bench.
void StepServer(benchmark::State& state) {
  TestMatch match({.Heroes = {"charRook", "charMarrow", "charTansy"},
                   .Enemies = {"charEmber", "charOsric", "charVesper"},
                   .Troops = {"charDockhand", "charLamplighter", "charTollClerk", "charBailiff"}});
  match.Step(60);
  match.StartBrawl();
  match.Step(200);
  constexpr int kDevice = TestRoom::SERVER_ID + 1;
  // Taken after the warm-up, so that its traffic is left out of the rate.
  const int64_t start = match.GetRoom().GetBytesTo(kDevice);
  int steps = 0;
  for ([[maybe_unused]] const auto _ : state) {
    match.StepServer();
    steps++;
    state.PauseTiming();
    match.GetRoom().Step(TestMatch::SECONDS);
    match.StepDevice();
    state.ResumeTiming();
  }
  // The rate uses simulated time, `steps` times the length of a step, so it doesn't depend on how
  // fast this machine runs.
  const auto bytes = static_cast<double>(match.GetRoom().GetBytesTo(kDevice) - start);
  state.SetLabel(
      Format("{0:F0} bytes a second to each device", bytes / (steps * TestMatch::SECONDS)));
}

}  // namespace
}  // namespace Vantor

namespace Pellix {

void RegisterNetworkBenchmarks() {
  Limit("a server's step in a match of two players with squads", 250, Vantor::StepServer);
}

}  // namespace Pellix
