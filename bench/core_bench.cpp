/*
 * Sets small mechanisms of the core against the plainest C++ that does the same job, and puts
 * limits on a frame and a start of the whole game. Both sides of a comparison share their input:
 * Counter receives the events and the virtual calls, DrawDelays feeds both timer benchmarks, and
 * Payload is what the pool and the heap hand out. StepFrames and Start both go through StartGame,
 * which marks the run as failed, so they only have to leave when it returns false.
 */
#include <memory>
#include <queue>
#include <random>
#include <vector>

#include "app/main_scene.h"
#include "camera_input/input_manager.h"
#include "compare.h"
#include "core/collections/pool.h"
#include "core/events/event_manager.h"
#include "core/host/service.h"
#include "core/time/timer_manager.h"
#include "core/web/web_manager.h"
#include "platform/scenes/application.h"
#include "platform/scenes/scene.h"
#include "testing/test_application.h"
#include "testing/test_services.h"

namespace Pellix {
namespace {

// Adds the id instead of ignoring it, so that a call has an effect, and answers NotEaten so as not
// to claim the event from the observers after it.
struct Counter final : IEventObserver {
  int Count = 0;
  EatResponse OnEvent(int id, Object*) override {
    Count += id;
    return EatResponse::NotEaten;
  }
};

void SendEvents(benchmark::State& state) {
  EventManager events;
  events.Initialize(10);
  // Sized once and never grown, as the event manager is given pointers to the elements.
  std::vector<Counter> observers(10);
  for (Counter& observer : observers) events.RegisterObserver(&observer, 5);
  for ([[maybe_unused]] const auto _ : state) events.SendEvent(5);
  // Makes the counts visible outside, so the compiler can't drop the additions.
  benchmark::DoNotOptimize(observers.data());
}

void CallVirtually(benchmark::State& state) {
  std::vector<std::unique_ptr<Counter>> observers;
  std::vector<IEventObserver*> pointers;
  for (int i = 0; i < 10; i++) {
    observers.push_back(std::make_unique<Counter>());
    pointers.push_back(observers.back().get());
  }
  // Hides where the pointers come from. Otherwise the compiler could see that they all lead to a
  // Counter, which is final, and replace the virtual calls with direct ones.
  benchmark::DoNotOptimize(pointers.data());
  for ([[maybe_unused]] const auto _ : state) {
    for (IEventObserver* observer : pointers) {
      benchmark::DoNotOptimize(observer->OnEvent(5, nullptr));
    }
  }
}

constexpr int kTimers = 200;  // Far more than a fight has at once.
constexpr uint32_t kLongestDelay = 5000;

std::vector<uint32_t> DrawDelays() {
  // The fixed seed gives both timer benchmarks the same delays. They range from 1 to 5000, so none
  // is zero and none lies beyond the last step.
  std::mt19937 random(1);
  std::vector<uint32_t> delays;
  for (int i = 0; i < kTimers; i++) delays.push_back(random() % kLongestDelay + 1);
  return delays;
}

void RunTimers(benchmark::State& state) {
  const std::vector<uint32_t> delays = DrawDelays();
  int fired = 0;
  for ([[maybe_unused]] const auto _ : state) {
    SimTimerManager timers;
    for (const uint32_t delay : delays) {
      timers.CreateSimTimer(delay, false, [&fired](uint32_t) { fired++; });
    }
    // 100 steps of 50 add up to 5000, the longest possible delay, so the timers are due before the
    // manager is destroyed.
    for (uint32_t time = 0; time < kLongestDelay; time += 50) timers.OnSimTime(50);
  }
  benchmark::DoNotOptimize(fired);
}

void RunPriorityQueue(benchmark::State& state) {
  struct Timer {
    uint32_t Time;
    std::function<void(uint32_t)> Callback;
    // Turned round on purpose: std::priority_queue keeps its greatest element on top, and here the
    // earliest timer has to count as the greatest. Of the times 50 and 120, 50 comes out first.
    bool operator<(const Timer& other) const { return Time > other.Time; }
  };
  const std::vector<uint32_t> delays = DrawDelays();
  int fired = 0;
  for ([[maybe_unused]] const auto _ : state) {
    std::priority_queue<Timer> timers;
    for (const uint32_t delay : delays) timers.push({delay, [&fired](uint32_t) { fired++; }});
    // The same 100 steps as in RunTimers, counted by their ends: 50, 100, up to and including
    // 5000. A timer set to 120 fires at 150.
    for (uint32_t time = 50; time <= kLongestDelay; time += 50) {
      while (!timers.empty() && timers.top().Time <= time) {
        timers.top().Callback(0);
        timers.pop();
      }
    }
  }
  benchmark::DoNotOptimize(fired);
}

struct Payload : IPoolable {
  int Values[16] = {};
};

void UsePool(benchmark::State& state) {
  ObjectPool<Payload> pool;
  for ([[maybe_unused]] const auto _ : state) {
    Payload* payload = pool.GetFromPool();
    benchmark::DoNotOptimize(payload);
    // Returned before the next run takes one, so no more than one object is out at a time.
    pool.ReturnToPool(payload);
  }
}

void UseHeap(benchmark::State& state) {
  for ([[maybe_unused]] const auto _ : state) {
    const auto payload = std::make_unique<Payload>();
    benchmark::DoNotOptimize(payload.get());
  }
}

/// Starts the sample game without graphics, and waits until the start-up ends; false if it fails.
bool StartGame(TestApplication& application, benchmark::State& state) {
  Vantor::RegisterScenes();
  Scene::Load("MainScene");
  application.Step();
  const bool has_started = application.StepUntil(Vantor::TestServices::HasGameStarted);
  // Reaching the start isn't enough: errors on the way there count as a failure too.
  if (has_started && application.GetErrors().empty()) return true;
  state.SkipWithError("The game does not start");
  return false;
}

ApplicationOptions GetGameOptions() {
  return {.Arguments = {"bench", "IsViewDisabled=true", "LogLoading=false"},
          .ShippedFolder = GetSampleContent()};
}

void StepFrames(benchmark::State& state) {
  TestApplication application(GetGameOptions());
  if (!StartGame(application, state)) return;
  // Enough frames to open the home and load it completely.
  int frames = 0;
  // The condition only counts: it becomes true when it is asked for the 201st time.
  application.StepUntil([&] { return ++frames > 200; }, 1 / 60.0);
  for ([[maybe_unused]] const auto _ : state) application.Step(1 / 60.0);
}

void Start(benchmark::State& state) {
  const TemporaryFolder folder;
  // Lives outside the loop, so starting the services isn't timed, while creating and destroying
  // the application is.
  Vantor::TestServices services(folder.GetPath(), {.ShippedFolder = GetSampleContent()});
  for ([[maybe_unused]] const auto _ : state) {
    TestApplication application(GetGameOptions(), &services);
    if (!StartGame(application, state)) break;
  }
}

}  // namespace

void RegisterCoreBenchmarks() {
  Compare("event to 10 observers", SendEvents, "10 virtual calls", CallVirtually);
  Compare("200 timers set and fired", RunTimers, "std::priority_queue", RunPriorityQueue);
  Compare("object taken from a pool and returned", UsePool, "new and delete", UseHeap);
  Limit("frame of the home without its picture", 100, StepFrames);
  Limit("start of the game, with login and home", 500'000, Start);
}

}  // namespace Pellix
