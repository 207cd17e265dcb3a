#include <gtest/gtest.h>

#include <cmath>

#include "core/events/event_manager.h"
#include "core/host/service.h"
#include "core/host/tickers.h"
#include "core/host/timers.h"
#include "core/host/view.h"
#include "core/time/sim_time_engine.h"
#include "core/time/timer_manager.h"
#include "core/time/true_time_engine.h"
#include "core/time/view_time_engine.h"
#include "platform/scenes/scene.h"
#include "platform/scenes/type.h"
#include "platform/system/clock.h"
#include "testing/allocation_counter.h"
#include "testing/test_framework.h"

namespace Pellix {
namespace {

/// Logs which clock ticks, and which simulation is current then.
struct ClockLog : ISimTimeObserver, IViewFrameTimeObserver, ITrueFrameTimeObserver {
  std::string Log;
  std::function<void()> OnServerStep;

  void OnSimTime(uint32_t) override {
    Log += Service::GetSim().IsServer() ? 's' : 'c';
    if (Service::GetSim().IsServer() && OnServerStep) OnServerStep();
  }
  void OnViewFrameTime(float) override { Log += 'v'; }
  void OnTrueFrameTime(float) override { Log += 't'; }

  void Observe() {
    Service::RequestSimCallback(
        [this] { Service::GetSim().GetSimTime().RegisterSimTimeObserver(this); });
    Service::GetView().GetViewTime().RegisterFrameTimeObserver(this);
    Service::GetTrueTime().RegisterFrameTimeObserver(this);
  }
};

TEST(Engine, StepsServerThenClientThenViewThenRealTime) {
  ClockLog clocks;
  TestFramework framework;
  clocks.Observe();
  framework.Step(0.101);
  EXPECT_EQ(clocks.Log, "ssccvt");
  clocks.Log.clear();
  Service::ScaleTime(0);
  framework.Step(0.1);
  EXPECT_EQ(clocks.Log, "t");
  EXPECT_EQ(Clock::GetTimeScale(), 0);
}

TEST(OwnedTimers, AcceptAnyDelay) {
  const struct {
    float Seconds;
    bool IsDue;
  } cases[] = {{NAN, true}, {-1, true}, {0.01F, true}, {600'000, false}, {INFINITY, false}};
  TestFramework framework;
  for (const auto& c : cases) {
    SCOPED_TRACE(c.Seconds);
    TrueTimer timer;
    timer.Start(c.Seconds, [] {});
    framework.Step(0.05);
    EXPECT_EQ(timer.IsRunning(), !c.IsDue);
  }
  SimTimer timer;
  timer.Start(-1, [] {});
  framework.Step(0.05);
  EXPECT_FALSE(timer.IsRunning());
}

TEST(OwnedTimers, FireEvenIfEarlierTimersThrow) {
  TestFramework framework;
  TrueTimer broken, next;
  TrueFrameTicker broken_ticker, next_ticker;
  std::string log;
  broken.StartRepeating(0.05F, [] { throw Exception("timer"); });
  next.StartRepeating(0.05F, [&] { log += 't'; });
  broken_ticker.Start([](float) { throw Exception("ticker"); });
  next_ticker.Start([&](float) { log += 'f'; });
  for (int i = 0; i < 2; i++) framework.Step(0.0501);
  EXPECT_EQ(log, "tftf");
  EXPECT_EQ(framework.GetErrors().size(), 4U);
}

TEST(Engine, CanStepTheClientSimulationOnceAFrame) {
  ClockLog clocks;
  TestFramework framework([](Engine& engine) { engine.SyncClientSimView = true; });
  clocks.Observe();
  framework.Step(0.01);
  framework.Step(0.01);
  EXPECT_EQ(clocks.Log, "cvtcvt");
}

TEST(Engine, OnlyExceptionsOfTypeLoggedExceptionStopTheSimulations) {
  ClockLog clocks;
  TestFramework framework;
  clocks.Observe();
  clocks.OnServerStep = [] { throw Exception("bug"); };
  framework.Step(0.05);
  EXPECT_EQ(framework.GetErrors().back(), "Pellix.Platform.Exception: bug");
  EXPECT_EQ(clocks.Log, "scvt");

  std::string reported;
  LoggedException::SetExceptionHandler(
      [&](const std::exception_ptr& e) { reported = DescribeException(e); });
  clocks.OnServerStep = [] {
    throw LoggedException("fatal", std::make_exception_ptr(Exception("cause")));
  };
  framework.Step(0.05);
  EXPECT_EQ(reported, "Pellix.Platform.Exception: cause");
  clocks.Log.clear();
  framework.Step(0.05);
  EXPECT_EQ(clocks.Log, "vt") << "whoever shows the failure needs the others";

  TrueTimer later;
  later.Start(0, [] {
    throw LoggedException("later", std::make_exception_ptr(Exception("another cause")));
  });
  framework.Step(0.05);
  EXPECT_EQ(framework.GetErrors().back(), "later\nPellix.Platform.Exception: another cause");
}

TEST(Engine, LogsWhyItCannotStart) {
  class NoSupport : public Object {};
  const struct {
    const char* name;
    const char* error;
  } cases[] = {
      {"", "EngineSupportClassName not specified"},
      {"Nobody", "Type named by EngineSupportClassName not found"},
      {"Test.NoSupport",
       "EngineSupportClassName doesn't refer to a type that implements IEngineSupport"},
  };
  Types::Register<NoSupport>("Test.NoSupport");
  for (const auto& c : cases) {
    TestApplication application;
    const Ref<SceneObject> object = SceneObject::Create("Engine");
    object->SetActive(false);
    object->Add<Engine>()->EngineSupportClassName = c.name;
    object->SetActive(true);
    application.Step(1);
    ASSERT_EQ(application.GetErrors().size(), 1U);
    EXPECT_NE(application.GetErrors()[0].find(c.error), std::string::npos);
  }
}

TEST(Engine, AllocatesNothingWhileNothingHappens) {
  TestFramework framework;
  framework.Step(0.05);
  const AllocationCounter allocations;
  for (int i = 0; i < 10; i++) framework.Step(0.05);
  EXPECT_EQ(allocations.GetCount(), 0);
}

TEST(Sim, TakesNoStepAtItsStartTime) {
  // Rounded to a float, the start time of a game reloaded after a day would lie in the future.
  constexpr double now = 100'000.005;
  Sim sim;
  sim.Initialize(false, 50, now);
  int steps = 0;
  sim.GetSimTime().OnStepTaken = [&](float) { steps++; };
  sim.GetSimTime().OnUpdate(now);
  EXPECT_EQ(steps, 0);
}

TEST(Service, LogsMisuseOfTheSimulationsAndContinues) {
  TestFramework framework;
  Service::EnterSim(true);
  EXPECT_TRUE(Service::GetSim().IsServer());
  EXPECT_NE(&Service::GetClientEventManager(), &Service::GetSim().GetEventManager());
  std::string order;
  Service::RequestSimCallback([&] { order += Service::GetSim().IsServer() ? 's' : 'c'; });
  EXPECT_EQ(order, "sc");
  Service::LeaveSim();
  EXPECT_TRUE(Service::GetSim().IsClient());
  { const SimScope scope(true); }
  EXPECT_EQ(
      framework.GetErrors(),
      (std::vector<std::string>{"Should not request sim callback while sim is active",
                                "Entering an already-entered sim", "Leaving an already-left sim"}));
  EXPECT_THROW(Service::SetServerFrameTime(-1), ArgumentException);
  EXPECT_THROW(Service::ScaleTime(1001), ArgumentException);
  EXPECT_EQ(Clock::GetTimeScale(), 1);
}

}  // namespace
}  // namespace Pellix
