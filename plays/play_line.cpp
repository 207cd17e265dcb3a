// Whole matches of the arena between a device with a bad connection and an equal player without
// latency. Both must see the same match. With VANTOR_LONG_LINES set there are enough matches, on
// more kinds of connections, to measure their fairness.

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <iostream>
#include <random>

#include "battle/cinematics/pause_info.h"
#include "combat/health/health_sim_component.h"
#include "content/configs/constants.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "game/payloads/mission_payloads.h"
#include "match/battle_context.h"
#include "match/mission_component.h"
#include "platform/text/format.h"
#include "testing/sample_files.h"
#include "testing/test_duelist.h"
#include "testing/test_match.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

bool IsLongRun() { return std::getenv("VANTOR_LONG_LINES") != nullptr; }

std::vector<std::string> DrawHeroes(uint32_t seed) {
  std::vector<std::string> heroes = GetHeroes();
  std::ranges::shuffle(heroes, std::mt19937(seed));
  return heroes;
}

int GetHealth(const Entity& hero) { return hero.Get<HealthSimComponent>()->GetCurrentHealth(); }

/// The score as one simulation shows it.
struct Scoreboard {
  Scoreboard() {
    events.OnSim(EventId::PvpScoreUpdated, [this](const PvpScoreEventInfo& score) {
      text = Format("{0}:{1}", score.TeamAScore, score.TeamBScore);
    });
  }
  std::string text = "0:0";
  EventObservers events;
};

/// Results of the matches on one kind of connection.
struct Tally {
  void Play(const TestLine& line);

  int Matches = 0, Wins = 0, Draws = 0, Deaths = 0;
  int UnheardDeaths = 0;
  double Seconds = 0;
};

void Tally::Play(const TestLine& line) {
  SCOPED_TRACE(
      Format("seed {0}, {1:F0} ms, {2:F0} % lost", line.Seed, line.Delay * 2000, line.Loss * 100));
  const std::vector<std::string> heroes = DrawHeroes(line.Seed);
  TestMatch match({.Heroes = {heroes[0], heroes[1]},
                   .Enemies = {heroes[2], heroes[3]},
                   .Line = line,
                   .HasRules = true});
  const Scoreboard seen;
  const EventLog seen_deaths(EventId::CharacterDeathTriggered);
  const auto real = match.OnServer([] { return std::make_unique<Scoreboard>(); });
  const auto deaths =
      match.OnServer([] { return std::make_unique<EventLog>(EventId::CharacterDeathTriggered); });
  const auto get_mission = [&] {
    return match.OnServer(
        []() -> const MissionProgress& { return *MissionComponent::GetCurrent(); });
  };
  TestDuelist player(line.Seed * 2);
  TestDuelist opponent(line.Seed * 2 + 1);
  constexpr int kStepsAllowed = 4600;
  int steps = 0;
  for (; steps < kStepsAllowed && !get_mission().HasEnded; steps++) {
    player.Act(TestMatch::FindHero(0));
    match.OnServer([&] { opponent.Act(TestMatch::FindHero(1)); });
    match.StepInFrames();
  }
  const char winner = get_mission().WinningTeam;
  match.OnServer([] {
    PauseInfo fighters;
    fighters.PrepareAllForPause();
    fighters.PauseEntities();
  });
  for (int i = 0; i < 40; i++) match.StepInFrames();
  const MissionProgress& told = *MissionComponent::GetCurrent();
  EXPECT_NEAR(told.BattleTime, get_mission().BattleTime, 500);
  // The server's last packets arrive. Its simulation takes no steps, since buffs would continue to
  // heal there.
  for (int i = 0; i < 40; i++) {
    match.GetRoom().Step(TestMatch::SECONDS);
    match.StepDevice();
  }

  EXPECT_TRUE(get_mission().HasEnded);
  EXPECT_TRUE(told.HasEnded);
  EXPECT_EQ(told.WinningTeam, winner);
  EXPECT_EQ(seen.text, real->text);
  match.OnServer([&] {
    for (const EntityHandle& hero : GameService::GetSim().BattleContext->GetPlayerCharacters()) {
      EXPECT_EQ(GetHealth(match.GetClientCopy(*hero.Get())), GetHealth(*hero.Get()));
    }
  });
  Matches++;
  Wins += winner == Constants::TEAM_A;
  Draws += winner == Constants::DRAW_TEAM;
  Deaths += deaths->GetCount();
  UnheardDeaths += std::max(0, deaths->GetCount() - seen_deaths.GetCount());
  Seconds += steps * TestMatch::SECONDS;
}

TEST(PlayLine, BothPlayersSeeTheSameMatch) {
  const int matches = IsLongRun() ? 300 : 3;
  for (const double ping : {0.06, 0.15, 0.3}) {
    for (const double loss : {0.0, 0.05, 0.1}) {
      if (!IsLongRun() && loss != 0.05) continue;
      Tally tally;
      for (int i = 1; i <= matches; i++) {
        tally.Play({.Delay = ping / 2,
                    .Jitter = ping / 20,
                    .Loss = loss,
                    .Seed = static_cast<uint32_t>(i)});
      }
      std::cout << Format(
          "{0,3:F0} ms, {1,2:F0} % lost: {2} matches of {3:F0} s, {4:F0} % won, {5} draws; "
          "{6} of {7} deaths unheard\n",
          ping * 1000, loss * 100, tally.Matches, tally.Seconds / tally.Matches,
          100.0 * tally.Wins / tally.Matches, tally.Draws, tally.UnheardDeaths, tally.Deaths);
    }
  }
}

}  // namespace
}  // namespace Vantor
