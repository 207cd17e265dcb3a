// How long a player waits for a mission.

#include <algorithm>
#include <ctime>

#include "analytics/vantor_profiler.h"
#include "battle/flow/campaign_battle_manager.h"
#include "compare.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "testing/play/mission_pilot.h"
#include "testing/play/scripted_player.h"

namespace Vantor {
namespace {

struct LoadTimes {
  double Total = 0;
  double LongestFrame = 0;
};

double GetCpuSeconds(clockid_t clock) {
  timespec time;
  clock_gettime(clock, &time);
  return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

/// From the call that starts a mission until its script begins, when its files have been read
/// before. Nothing is drawn, and time in which the processor waits does not count.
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
    const double start = GetCpuSeconds(CLOCK_PROCESS_CPUTIME_ID);
    double frame_start = GetCpuSeconds(CLOCK_THREAD_CPUTIME_ID);
    pilot.Start("mission_bell_3");
    player.WaitFor("the mission's first step", [&] {
      const double now = GetCpuSeconds(CLOCK_THREAD_CPUTIME_ID);
      times.LongestFrame = std::max(times.LongestFrame, now - std::exchange(frame_start, now));
      return has_begun;
    });
    times.Total = GetCpuSeconds(CLOCK_PROCESS_CPUTIME_ID) - start;
    pilot.GetBattle().OnQuitBattlePromptClosed(true);
    pilot.WaitUntilHome();
  }
  return times;
}

/// Of each frame of a fight, when all is measured that ever is.
double MeasureAnalytics() {
  ScriptedPlayer player({.TakesPictures = false});
  player.WaitForStart();
  MissionPilot pilot(player);
  pilot.Start("mission_bell_1");
  pilot.WaitUntilFighting();
  constexpr int kFrames = 100'000;
  const double start = GetCpuSeconds(CLOCK_THREAD_CPUTIME_ID);
  for (int frame = 0; frame < kFrames; frame++) {
    GameService::Get().Profiler->OnTrueFrameTime(static_cast<float>(ScriptedPlayer::FRAME_SECONDS));
  }
  return (GetCpuSeconds(CLOCK_THREAD_CPUTIME_ID) - start) / kFrames;
}

}  // namespace
}  // namespace Vantor

namespace Pellix {

void RegisterBattleBenchmarks() {
  // One percent of what a fight without a picture takes: see "a frame of a fight".
  LimitLongest("the analytics of a battle's frame", 5, Vantor::MeasureAnalytics);
  LimitLongest("loading a mission", 300'000, [] { return Vantor::LoadMission().Total; });
  LimitLongest("a frame while a mission loads", 50'000,
               [] { return Vantor::LoadMission().LongestFrame; });
}

}  // namespace Pellix
