// How long a player waits for a mission, and how smoothly it runs.

#include <algorithm>
#include <numeric>
#include <vector>

#include "analytics/vantor_profiler.h"
#include "battle/flow/campaign_battle_manager.h"
#include "battle/flow/server_figures.h"
#include "compare.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "last_fight.h"
#include "platform/rendering/back_end.h"
#include "platform/rendering/drawing.h"
#include "testing/allocation_counter.h"
#include "testing/play/mission_pilot.h"
#include "testing/play/scripted_player.h"

namespace Vantor {
namespace {

struct LoadTimes {
  double Total = 0;
  double LongestFrame = 0;
};

/// CPU seconds from the call that starts a mission until its script begins, with files in the disk
/// cache and without drawing.
LoadTimes LoadMission() {
  ScriptedPlayer player({.TakesPictures = false});
  player.GetServices().Grow({.CharacterLevel = 5, .HasAllMissions = true});
  player.WaitForStart();
  MissionPilot pilot(player);
  bool has_begun = false;
  EventObservers events;
  events.OnClient(EventId::MapLoaded, [&] { has_begun = true; });

  LoadTimes times;
  for (int run = 0; run < 2; run++) {
    times = {};
    has_begun = false;
    const double start = ServerFigures::GetCpuSeconds();
    double frame_start = GetThreadSeconds();
    pilot.Start("mission_bell_3");
    player.WaitFor("the mission's first step", [&] {
      const double now = GetThreadSeconds();
      times.LongestFrame = std::max(times.LongestFrame, now - std::exchange(frame_start, now));
      return has_begun;
    });
    times.Total = ServerFigures::GetCpuSeconds() - start;
    pilot.GetBattle().OnQuitBattlePromptClosed(true);
    pilot.WaitUntilHome();
  }
  return times;
}

/// CPU seconds of the analytics in 100 frames of a fight. Throws if they take longer than one frame
/// without drawing.
double MeasureAnalytics() {
  ScriptedPlayer player({.TakesPictures = false});
  player.WaitForStart();
  MissionPilot pilot(player);
  pilot.Start("mission_bell_1");
  pilot.WaitUntilFighting();
  const auto measure = [](int count, const auto& work) {
    const double start = GetThreadSeconds();
    for (int i = 0; i < count; i++) work();
    return (GetThreadSeconds() - start) / count;
  };
  const double frame = measure(100, [&] { player.Step(); });
  VantorProfiler& profiler = *GameService::Get().Profiler;
  const double analytics =
      100 * measure(100'000, [&] {
        profiler.OnTrueFrameTime(static_cast<float>(ScriptedPlayer::FRAME_SECONDS));
      });
  if (analytics > frame) throw Exception("Analytics take more than 1 % of a fight");
  return analytics;
}

/// This thread's CPU seconds for each frame of the last fight, the shortest first.
/// `GALLIUM_NOOP` leaves out the drawing by software.
std::vector<double> MeasureLastFight() {
  constexpr int kMostDrawCalls = 150;
  LastFight fight;
  std::vector<double> frames(1200);
  std::vector<int64_t> allocations;
  for (double& frame : frames) {
    const int64_t calls = Drawing::GetBackEnd()->GetStatistics().DrawCalls;
    const AllocationCounter counter;
    const double start = GetThreadSeconds();
    fight.Step(1 / 60.0);
    frame = GetThreadSeconds() - start;
    allocations.push_back(counter.GetCount());
    const int64_t new_calls = Drawing::GetBackEnd()->GetStatistics().DrawCalls - calls;
    if (new_calls >= kMostDrawCalls) {
      fight.Player.Fail(Format("{0} draw calls in a frame", new_calls));
    }
  }
  // Some frames may allocate memory for something new, but most must not.
  std::ranges::nth_element(allocations, allocations.begin() + allocations.size() / 2);
  if (const int64_t usual = allocations[allocations.size() / 2]) {
    fight.Player.Fail(Format("{0} allocations in a usual frame", usual));
  }
  std::ranges::sort(frames);
  return frames;
}

}  // namespace
}  // namespace Vantor

namespace Pellix {

void RegisterBattleBenchmarks() {
  LimitLongest("analytics in 100 frames of a fight", 20, Vantor::MeasureAnalytics);
  LimitLongest("loading a mission", 300'000, [] { return Vantor::LoadMission().Total; });
  LimitLongest("a frame while a mission loads", 50'000,
               [] { return Vantor::LoadMission().LongestFrame; });
  LimitLongest("a frame of the last fight with its HUD", 2000, [] {
    const std::vector<double> frames = Vantor::MeasureLastFight();
    return std::accumulate(frames.begin(), frames.end(), 0.0) / static_cast<double>(frames.size());
  });
  LimitLongest("the same fight in 99 of 100 frames", 4000, [] {
    const std::vector<double> frames = Vantor::MeasureLastFight();
    return frames[frames.size() * 99 / 100];
  });
}

}  // namespace Pellix
