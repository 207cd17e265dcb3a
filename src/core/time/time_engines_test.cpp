/*
 * Feeds the simulation, view and true time engines with invented game times and checks what they
 * report to their observers. No real clock is read, so the results depend only on the numbers
 * passed in. Each test registers a recorder before its first `OnUpdate`, then compares the
 * recorded calls. `OnUpdate` takes absolute times in seconds, so every expected delta is the
 * difference from the time passed before, or from the start time given to the constructor.
 */
#include <gtest/gtest.h>

#include <limits>

#include "core/time/sim_time_engine.h"
#include "core/time/true_time_engine.h"
#include "core/time/view_time_engine.h"
#include "platform/system/exception.h"

namespace Pellix {
namespace {

// Listens as both kinds of observer, so one object shows which time was stepped and which was
// dropped. `Steps` keeps single calls because the tests check the size and order of steps, not
// just their sum.
struct SimRecorder : ISimTimeObserver, ILagObserver {
  std::vector<uint32_t> Steps;
  uint32_t Lost = 0;
  void OnSimTime(uint32_t dt) override { Steps.push_back(dt); }
  void OnTimeLost(uint32_t milliseconds) override { Lost += milliseconds; }
};

TEST(SimTimeEngine, TakesAsManyStepsAsFitIntoEachFrame) {
  // With a step of 50, the first case steps at 64 ms, carries 14 ms over, and steps again at 100
  // ms. A frame of 520 ms takes ten steps and keeps 20 ms, while one of 1000 ms takes ten and
  // reports the other 500 ms as lost. A step of 0 means that each frame is passed on as one step,
  // even if it is 0 ms long.
  const struct {
    const char* name;
    uint32_t step;
    float scale;
    std::vector<double> frames;  // Seconds since the start.
    std::vector<uint32_t> steps;
    uint32_t lost;
  } cases[] = {
      {"remainders carry over", 50, 1, {0.016, 0.032, 0.048, 0.064, 0.1}, {50, 50}, 0},
      {"ten steps at most, but nothing lost", 50, 1, {0.52, 0.53}, std::vector(10, 50U), 0},
      {"more is lost", 50, 1, {1}, std::vector(10, 50U), 500},
      {"one step a frame", 0, 1, {0.01, 0.01, 0.5}, {10, 0, 490}, 0},
      {"twice as fast", 50, 2, {0.05}, {50, 50}, 0},
      {"stopped", 50, 0, {0.5, 1}, {}, 0},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.name);
    // A new engine and recorder for each case, so that no remainder leaks into the next one.
    SimTimeEngine engine(c.step, 0);
    SimRecorder recorder;
    engine.RegisterSimTimeObserver(&recorder);
    engine.RegisterLagObserver(&recorder);
    engine.ScaleTime(c.scale);
    for (const double time : c.frames) engine.OnUpdate(time);
    EXPECT_EQ(recorder.Steps, c.steps);
    EXPECT_EQ(recorder.Lost, c.lost);
  }
}

// 2^32 ms are about 4294967.3 s, so the limit is crossed halfway through the 600 s that this test
// simulates.
TEST(SimTimeEngine, KeepsItsPaceWhenMillisecondsExceed32Bits) {
  // Starts 300 s before the time in milliseconds no longer fits into 32 bits.
  constexpr double start = 4294967 - 300;
  SimTimeEngine engine(50, start);
  SimRecorder recorder;
  engine.RegisterSimTimeObserver(&recorder);
  for (int frame = 1; frame <= 30 * 600; frame++) {
    engine.OnUpdate(start + frame / 30.0);
  }
  // 20 steps of 50 ms a second make 12000 in 600 s. The tolerance of 2 allows for rounding at the
  // ends.
  EXPECT_NEAR(static_cast<double>(recorder.Steps.size()), 600 * 20, 2);
}

// The first update brings 60 ms: one step of 50, after which the observer raises the step to 100
// and 10 ms remain. The second adds 90 ms, which makes exactly one step of 100. Nothing may be
// reported as lost on the way.
TEST(SimTimeEngine, AnObserverMayLengthenTheStep) {
  struct Slower : SimRecorder {
    void OnSimTime(uint32_t dt) override {
      SimRecorder::OnSimTime(dt);
      Engine.SetTimePerFrame(100);
    }
    SimTimeEngine Engine{50, 0};
  } slower;
  slower.Engine.RegisterSimTimeObserver(&slower);
  slower.Engine.RegisterLagObserver(&slower);
  slower.Engine.OnUpdate(0.06);
  slower.Engine.OnUpdate(0.15);
  EXPECT_EQ(slower.Steps, (std::vector<uint32_t>{50, 100}));
  EXPECT_EQ(slower.Lost, 0U);
}

TEST(SimTimeEngine, SetTimeSkipsStepsAndInvalidSettingsThrow) {
  SimTimeEngine engine(50, 0);
  SimRecorder recorder;
  engine.RegisterSimTimeObserver(&recorder);
  engine.SetTime(100);
  // Only the 50 ms since `SetTime` count. Without the skip, the 100 s before it would bring
  // further steps.
  engine.OnUpdate(100.05);
  EXPECT_EQ(recorder.Steps.size(), 1U);
  EXPECT_THROW(engine.ScaleTime(-1), ArgumentException);
  // NaN fails every comparison, so a check for negative values alone would let it pass.
  EXPECT_THROW(engine.ScaleTime(std::numeric_limits<float>::quiet_NaN()), ArgumentException);
  EXPECT_NO_THROW(SimTimeEngine(29999, 0));
  EXPECT_THROW(SimTimeEngine(30000, 0), ArgumentException);
}

struct ViewRecorder : IViewFrameTimeObserver, IViewPhysicsTimeObserver, IViewClockTimeObserver {
  std::vector<float> Frames;
  int PhysicsSteps = 0;
  int Seconds = 0;
  void OnViewFrameTime(float dt) override { Frames.push_back(dt); }
  void OnViewPhysicsTime(float) override { PhysicsSteps++; }
  void OnViewClockTime(int seconds) override { Seconds += seconds; }
};

TEST(ViewTimeEngine, SubtractsTheTimeThatTheSimulationHasLost) {
  ViewTimeEngine engine(0.05F, 0);
  ViewRecorder recorder;
  engine.RegisterFrameTimeObserver(&recorder);
  engine.RegisterPhysicsTimeObserver(&recorder);
  engine.RegisterClockTimeObserver(&recorder);
  // 0.12 s are split into sub-steps of 0.05, 0.05 and 0.02.
  engine.OnUpdate(0.12F);
  EXPECT_EQ(recorder.PhysicsSteps, 3);
  engine.OnTimeLost(500);
  // The frame brings 0.08 s but 0.5 s are owed, so no observer is called and the debt is cleared.
  engine.OnUpdate(0.2F);
  EXPECT_EQ(recorder.Frames.size(), 1U) << "owes more than the frame brings";
  engine.OnUpdate(2.7F);
  EXPECT_FLOAT_EQ(recorder.Frames.back(), 2.5F) << "the rest of the debt is forgiven";
  // The clock has gathered 0.12 + 2.5 = 2.62 s, of which two are whole.
  EXPECT_EQ(recorder.Seconds, 2);
  engine.ScaleTime(0);
  engine.OnUpdate(5);
  EXPECT_EQ(recorder.Frames.size(), 2U);
}

TEST(ViewTimeEngine, TakesOneFrameAfterWeeksWithoutFrames) {
  ViewTimeEngine engine(0.05F, 0);
  ViewRecorder recorder;
  engine.RegisterFrameTimeObserver(&recorder);
  engine.RegisterPhysicsTimeObserver(&recorder);
  // Near 2e6, neighbouring floats are 0.125 apart, so subtracting a sub-step of 0.05 changes
  // nothing. The test would hang if the engine waited for the remainder to reach 0.
  engine.OnUpdate(2e6F);
  EXPECT_EQ(recorder.Frames.size(), 1U);
}

struct TrueRecorder : ITrueFrameTimeObserver, ITruePhysicsTimeObserver, ITrueClockTimeObserver {
  std::vector<float> Frames;
  int PhysicsSteps = 0;
  float Skipped = 0;
  int Seconds = 0;
  void OnTrueFrameTime(float dt) override { Frames.push_back(dt); }
  void OnTruePhysicsTime(float) override { PhysicsSteps++; }
  void OnTruePhysicsTimeSkipped(float dt) override { Skipped += dt; }
  void OnTrueClockTime(int seconds) override { Seconds += seconds; }
};

// At 86400 s a float resolves only about 0.008 s, half of a frame at 60 Hz. The tolerance of 1e-6
// therefore holds only if the engines subtract the times as doubles before they convert to float.
TEST(TrueTimeEngine, FrameTimesAreStillPreciseAfterADay) {
  constexpr double day = 24 * 3600;
  ViewTimeEngine view(0.05F, day);
  TrueTimeEngine real(0.05F, day);
  ViewRecorder seen;
  TrueRecorder passed;
  view.RegisterFrameTimeObserver(&seen);
  real.RegisterFrameTimeObserver(&passed);
  for (int frame = 1; frame <= 10; frame++) {
    view.OnUpdate(day + frame / 60.0);
    real.OnUpdate(day + frame / 60.0);
    EXPECT_NEAR(seen.Frames.back(), 1 / 60.F, 1e-6F);
    EXPECT_NEAR(passed.Frames.back(), 1 / 60.F, 1e-6F);
  }
}

TEST(TrueTimeEngine, LimitsThePhysicsStepsButNotTheTimeOfAFrame) {
  TrueTimeEngine engine(0.05F, 0);
  TrueRecorder recorder;
  engine.RegisterFrameTimeObserver(&recorder);
  engine.RegisterPhysicsTimeObserver(&recorder);
  engine.RegisterClockTimeObserver(&recorder);
  engine.OnUpdate(2.5F);
  // The same time again gives a delta of 0, which reaches the frame observers but adds no physics
  // step.
  engine.OnUpdate(2.5F);
  EXPECT_EQ(recorder.Frames, (std::vector<float>{2.5F, 0})) << "frames without time count too";
  EXPECT_EQ(recorder.PhysicsSteps, TrueTimeEngine::MAX_PHYSICS_FRAMES_PER_TRUE_FRAME);
  // 20 sub-steps of 0.05 s cover 1 s of the 2.5. Repeated float subtraction makes the rest
  // slightly inexact.
  EXPECT_NEAR(recorder.Skipped, 1.5F, 1e-4F);
  engine.OnUpdate(3.1F);
  EXPECT_EQ(recorder.Seconds, 3) << "half a second was carried over";
  EXPECT_THROW(TrueTimeEngine(0, 0), ArgumentException);
}

}  // namespace
}  // namespace Pellix
