// Fights between AI characters. With VANTOR_LONG_FIGHTS set there are enough fights to compare the
// heroes; the printed table is used for balancing.

#include <gtest/gtest.h>

#include <cstdlib>
#include <iostream>
#include <map>
#include <set>

#include "battle/sim_state_hash.h"
#include "combat/abilities/ability_sim_component.h"
#include "combat/buffs/buff_sim_component.h"
#include "combat/entity_utils.h"
#include "combat/health/health_sim_component.h"
#include "combat/projectiles/projectile_manager.h"
#include "combat/projectiles/projectile_protection.h"
#include "combat/weapons/targetable_sim_component.h"
#include "combat/weapons/weapon_sim_component.h"
#include "entities/characters/character_component.h"
#include "entities/characters/tag_sim_component.h"
#include "entities/map/sim_map.h"
#include "entities/movement/look_sim_component.h"
#include "entities/movement/movement_sim_component.h"
#include "entities/movement/stance_sim_component.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "loaders/character_sim_loader.h"
#include "platform/system/files.h"
#include "platform/text/format.h"
#include "teams/character_utils.h"
#include "teams/tag_team_swap_component.h"
#include "testing/allocation_counter.h"
#include "testing/project_folders.h"
#include "testing/sample_files.h"
#include "testing/test_fight.h"
#include "testing/test_world.h"
#include "testing/world_picture.h"

namespace Vantor {
namespace {

const std::string kMaps[] = {"vexpvp1", "map_quay"};
constexpr int kSecondsAllowed = 600;

bool IsLongRun() { return std::getenv("VANTOR_LONG_FIGHTS") != nullptr; }

/// Statistics of many fights, by character.
class Tally {
 public:
  struct Record {
    int Fights = 0, Wins = 0, Shots = 0, Abilities = 0, Swaps = 0;
    double GetWinRate() const { return static_cast<double>(Wins) / Fights; }
  };

  /// Plays a fight, which must end without errors, and returns the winner.
  char Play(const FightSetup& setup) {
    TestFight fight(setup);
    EventObservers events;
    for (const auto& [event, count] : {std::pair{EventId::WeaponShotFired, &Record::Shots},
                                       {EventId::AbilityActivated, &Record::Abilities},
                                       {EventId::CharacterDeactivated, &Record::Swaps}}) {
      events.OnSim(event, [this, count = count](Entity& entity) {
        if (CharacterUtils::IsCharacterDead(entity)) return;
        Records[entity.Get<CharacterComponent>()->CharacterUid].*count += 1;
      });
    }
    const char winner = fight.Play(kSecondsAllowed);
    SCOPED_TRACE(Format("seed {0} on {1}", setup.Seed, setup.Map));
    EXPECT_TRUE(winner) << fight.Describe();
    EXPECT_EQ(fight.GetErrors(), std::vector<std::string>());
    for (const auto& [side, team] : {std::pair{&setup.A, 'a'}, {&setup.B, 'b'}}) {
      for (const std::string& hero : side->Heroes) {
        Records[hero].Fights++;
        Records[hero].Wins += winner == team;
      }
    }
    seconds_.push_back(fight.GetSeconds());
    return winner;
  }

  void Print() {
    std::ranges::sort(seconds_);
    std::cout << Format("{0} fights of {1:F0} to {2:F0} s, half of them below {3:F0}\n",
                        seconds_.size(), seconds_.front(), seconds_.back(),
                        seconds_[seconds_.size() / 2]);
    for (const auto& [uid, record] : Records) {
      if (record.Fights == 0) continue;
      const auto each = [fights = static_cast<double>(record.Fights)](int n) { return n / fights; };
      std::cout << Format(
          "{0,-11} wins {1,3:F0} %; a fight has {2,3:F0} shots, {3:F1} abilities, {4:F1} swaps\n",
          uid, record.GetWinRate() * 100, each(record.Shots), each(record.Abilities),
          each(record.Swaps));
    }
  }

  std::map<std::string, Record> Records;

 private:
  std::vector<float> seconds_;
};

uint32_t GetHeroCount() { return static_cast<uint32_t>(GetHeroes().size()); }
uint32_t GetPairCount() { return GetHeroCount() * (GetHeroCount() - 1); }

/// A pair of different heroes. Successive numbers give all pairs, and then start again.
std::vector<std::string> GetPair(uint32_t number) {
  const uint32_t count = GetHeroCount();
  const uint32_t distance = 1 + number / count % (count - 1);
  return {GetHeroes()[number % count], GetHeroes()[(number + distance) % count]};
}

FightSetup GetFullMatch(uint32_t seed) {
  return {.A = {GetPair(seed), {"charDockhand", "charLamplighter", "charGoose"}},
          .B = {GetPair(seed * 7 + 3), {"charTollClerk", "charBailiff", "charCabinet"}},
          .Seed = seed,
          .Map = kMaps[seed / GetHeroCount() % 2]};
}

TEST(PlayFight, FullTeamsFightToAWinnerAndUseAllWeaponsAndAbilities) {
  Tally tally;
  for (uint32_t seed = 0; seed < (IsLongRun() ? 200 : 12); seed++) tally.Play(GetFullMatch(seed));
  tally.Play({.A = {GetPair(0), {"charGoose"}}, .B = {{"charTansy"}, {"charAuditor"}}});
  tally.Print();
  EXPECT_EQ(tally.Records.size(), GetHeroCount() + 7) << "somebody has never fired";
  int swaps = 0;
  for (const std::string& hero : GetHeroes()) {
    EXPECT_GT(tally.Records[hero].Abilities, 0) << hero;
    swaps += tally.Records[hero].Swaps;
  }
  EXPECT_GT(swaps, 0);
}

/// Plays fights of each hero against every other, at equal training, and counts their victories.
Tally PlayDuels(const TestFighter& training, uint32_t rounds) {
  Tally tally;
  std::map<std::string, std::map<std::string, int>> wins;
  for (uint32_t seed = 0; seed < GetPairCount() * rounds; seed++) {
    const std::vector<std::string> pair = GetPair(seed);
    const char winner = tally.Play({.A = {{pair[0]}},
                                    .B = {{pair[1]}},
                                    .Seed = seed,
                                    .Map = kMaps[seed / GetPairCount() % 2],
                                    .Training = training});
    if (winner == 'a') wins[pair[0]][pair[1]]++;
    if (winner == 'b') wins[pair[1]][pair[0]]++;
  }
  tally.Print();
  std::cout << Format("tier {0,-7}", training.Upgrades);
  for (const std::string& other : GetHeroes()) std::cout << Format("{0,11}", other);
  std::cout << "        all\n";
  for (const std::string& hero : GetHeroes()) {
    std::cout << Format("{0,-12}", hero);
    for (const std::string& other : GetHeroes()) {
      std::cout << Format("{0,11}", hero == other ? 0 : wins[hero][other] * 50 / rounds);
    }
    std::cout << Format("{0,11:F0}\n", tally.Records[hero].GetWinRate() * 100);
  }
  return tally;
}

TEST(PlayFight, NoHeroWinsOrLosesNearlyAllDuels) {
  const TestFighter newcomer{.Level = 10};
  const TestFighter master{.Level = 20, .Rank = 5, .Upgrades = 20};
  for (const TestFighter& training : {newcomer, master}) {
    Tally duels = PlayDuels(training, IsLongRun() ? 20 : 4);
    for (const std::string& hero : GetHeroes()) {
      EXPECT_NEAR(duels.Records[hero].GetWinRate(), 0.5, IsLongRun() ? 0.1 : 0.35) << hero;
    }
  }
}

TEST(PlayFight, BetterBehaviorTreesWinMostFights) {
  for (const auto& [better, worse] : {std::pair{"_hard", "_easy"}, {"", "_easy"}, {"_hard", ""}}) {
    // These two behaviour trees are too similar for a few fights to show a difference.
    if (!IsLongRun() && std::string_view(worse).empty()) continue;
    Tally tally;
    const uint32_t fights = IsLongRun() ? 120 : 24;
    uint32_t wins = 0;
    for (uint32_t seed = 0; seed < fights; seed++) {
      FightSetup setup{.A = {GetPair(seed), {"charDockhand"}, better},
                       .B = {GetPair(seed), {"charDockhand"}, worse},
                       .Seed = seed,
                       .Map = kMaps[seed / 2 % 2]};
      const bool is_better_b = seed % 2 == 1;
      if (is_better_b) std::swap(setup.A, setup.B);
      wins += tally.Play(setup) == (is_better_b ? 'b' : 'a');
    }
    std::cout << Format("\"{0}\" beats \"{1}\" in {2} of {3}\n", better, worse, wins, fights);
    EXPECT_GT(wins * 2, fights) << better << " against " << worse;
  }
}

/// What an ability could leave behind, such as objects, buffs and disabled actions.
std::set<std::string> ListTraces(const TestFight& fight) {
  std::set<std::string> traces = {
      Format("{0} objects", TestWorld::GetMap().GetDynamicObjectManager().GetEntities().size()),
      Format("{0} projectiles", GameService::Get().ProjectileManager->GetLiveCount()),
      Format("{0} protections", GameService::GetSim().ProjectileProtectionController->GetCount())};
  for (const EntityHandle& fighter : fight.GetFighters()) {
    const Entity& entity = *fighter.Get();
    const auto add = [&](std::string_view what, bool is_so = true) {
      if (is_so) {
        traces.insert(Format("{0}: {1}", entity.Get<CharacterComponent>()->CharacterUid, what));
      }
    };
    for (const auto& buff : entity.Get<BuffSimComponent>()->GetBuffs()) add(buff->GetInfo().Uid);
    for (const std::string& tag : entity.Get<TagSimComponent>()->GetTags().GetItems()) add(tag);
    add("cannot move", !EntityUtils::IsEnabled<MovementSimComponent>(entity));
    add("cannot aim", !EntityUtils::IsEnabled<LookSimComponent>(entity));
    add("cannot fire", !EntityUtils::IsEnabled<WeaponSimComponent>(entity));
    add("cannot duck", !EntityUtils::IsEnabled<StanceSimComponent>(entity));
    add("cannot swap", !EntityUtils::IsEnabled<TagTeamSwapComponent>(entity));
    add("cannot be aimed at", !entity.Get<TargetableSimComponent>()->IsTargetable());
    add("is still at it",
        entity.Has<AbilitySimComponent>() && entity.Get<AbilitySimComponent>()->IsActive());
  }
  return traces;
}

/// A hero without AI, and a target for his ability.
class Exercise {
 public:
  explicit Exercise(const std::string& uid)
      : Fight({.A = {{uid}}, .B = {{uid == "charRook" ? "charEmber" : "charRook"}}}),
        Hero(*Fight.GetFighters()[0].Get()),
        dummy_(Fight.AddTroop("charBailiff", 'b', {-8, 0, -14})) {
    for (const EntityHandle& fighter : Fight.GetFighters()) {
      CharacterSimLoader::TearDownAI(*fighter.Get());
    }
    dummy_.Get<HealthSimComponent>()->SetMinimumHealth(1);
    Fight.Step(400);
  }

  bool UseAbility() {
    TestWorld::Aim(Hero, dummy_);
    Fight.Step(20);
    Hero.Get<HealthSimComponent>()->SetPercentHealth(0.5F);
    return Hero.Get<AbilitySimComponent>()->TryActivateAbility();
  }

  TestFight Fight;
  Entity& Hero;

 private:
  Entity& dummy_;
};

TEST(PlayFight, EachAbilityCanBeUsedAgainAndAllItsEffectsEnd) {
  for (const std::string& uid : GetHeroes()) {
    SCOPED_TRACE(uid);
    Exercise exercise(uid);
    const std::set<std::string> before = ListTraces(exercise.Fight);
    for (const bool is_dying : {false, false, true}) {
      ASSERT_TRUE(exercise.UseAbility());
      exercise.Fight.Step(3);
      EXPECT_NE(ListTraces(exercise.Fight), before);
      if (is_dying) exercise.Hero.Get<HealthSimComponent>()->SetHealth(0, false);
      exercise.Fight.Step(800);
      for (const std::string& trace : ListTraces(exercise.Fight)) {
        EXPECT_TRUE(before.contains(trace)) << trace;
      }
    }
    EXPECT_EQ(exercise.Fight.GetErrors(), std::vector<std::string>());
  }
}

/// Counts the allocations of the steps, but not of the frame that follows each step.
int64_t CountAllocations(TestFight& fight, int steps, void (TestFight::*step)(int)) {
  int64_t count = 0;
  for (; steps > 0; steps--) {
    const AllocationCounter allocations;
    (fight.*step)(1);
    count += allocations.GetCount();
    fight.FinishFrame();
  }
  return count;
}

TEST(PlayFight, AnAbilityNeedsNoNewMemoryTheSecondTime) {
  for (const std::string& uid : GetHeroes()) {
    Exercise exercise(uid);
    for (const bool is_warm : {false, true}) {
      ASSERT_TRUE(exercise.UseAbility());
      const int64_t count = CountAllocations(exercise.Fight, 800, &TestFight::Step);
      EXPECT_TRUE(!is_warm || count == 0) << uid << " asks for memory " << count << " times";
    }
  }
}

/// Writes hashes of the fights to the build folder, so that CI can compare them between builds.
TEST(PlayFight, ASeedGivesTheSameFightEveryTime) {
  const auto get_hashes = [](uint32_t seed) {
    TestFight fight(GetFullMatch(seed));
    std::string hashes;
    while (!fight.GetWinner() && fight.GetSeconds() < kSecondsAllowed) {
      fight.Step(10);
      hashes += Format("{0:X16}\n", HashSimState());
    }
    return hashes;
  };
  std::string all;
  for (const uint32_t seed : {0, 2, 10}) {
    const std::string hashes = get_hashes(seed);
    EXPECT_TRUE(hashes == get_hashes(seed)) << seed;
    all += hashes;
  }
  Files::WriteAll(GetBuildFolder() + "/fight_hashes", ToBytes(all));
}

/// A larger volley than any before, or the first visit to a place, may allocate memory even late in
/// a fight; repetitions may not.
TEST(PlayFight, ALongFightEventuallyAllocatesNothing) {
  TestFight fight(TestFight::GetBrawl());
  fight.StepUndying(600);
  WorldPicture().Save("fight");
  int tries = 1;
  while (CountAllocations(fight, 4'000, &TestFight::StepUndying) > 0 && tries < 20) tries++;
  EXPECT_LT(tries, 20);
}

}  // namespace
}  // namespace Vantor
