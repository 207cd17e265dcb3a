// Complete missions, from their start at home to the return: won, lost, given up, and one after the
// other.

#include <gtest/gtest.h>

#include <fstream>

#include "assets/asset_manager.h"
#include "backend/client/connection/tarvo_context.h"
#include "battle/flow/campaign_battle_manager.h"
#include "battle/sim_state_hash.h"
#include "camera_input/camera_manager.h"
#include "camera_input/input_manager.h"
#include "combat/health/health_sim_component.h"
#include "content/content_database.h"
#include "content/schema/missions_sheets.h"
#include "core/host/tickers.h"
#include "core/time/sim_time_engine.h"
#include "core/utils/sim_rand.h"
#include "entities/entity_asset_manager.h"
#include "entities/movement/location.h"
#include "entities/movement/look_sim_component.h"
#include "game/game_service.h"
#include "loaders/spawn_manager.h"
#include "match/battle_context.h"
#include "match/loading_sim.h"
#include "platform/rendering/camera.h"
#include "platform/scenes/scene.h"
#include "platform/shapes/collider.h"
#include "platform/system/clock.h"
#include "player_meta/campaign_utils.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/model/player_model.h"
#include "player_model/rules/campaign_rules.h"
#include "teams/character_utils.h"
#include "teams/player_manager_component.h"
#include "testing/play/hands.h"
#include "testing/play/mission_pilot.h"
#include "testing/play/scripted_player.h"
#include "testing/project_folders.h"

namespace Vantor {
namespace {

using Meta = TarvoShared::PlayerModel;

/// Seeds the simulation's random numbers, so that they are the same in each run.
void Seed(RandSimSeed seed = {7, 11}) { Service::GetSim().GetSimRand().SetSeed(seed); }

void ExpectTheBackendToAgree(ScriptedPlayer& player, std::string_view mission, int stars) {
  player.WaitForBackend();
  const Meta booked = player.GetServices().GetAccount(GameService::Get().TarvoContext->PlayerId);
  EXPECT_GE(TarvoShared::GetStarsFor(*booked.Campaign, mission), stars);
  EXPECT_EQ(TarvoShared::GetStarsFor(*booked.Campaign, mission),
            PlayerMetaUtils::GetMissionStars(mission));
  for (const Row& item : Service::GetContentDatabase().GetRows(SheetId::InventoryItems)) {
    EXPECT_EQ(booked.Inventory->GetQuantity(item.GetUid()),
              PlayerMetaUtils::GetInventoryQuantity(item.GetUid()))
        << item.GetUid();
  }
}

/// Plays a mission to its end, and returns its stars.
int Play(ScriptedPlayer& player, MissionPilot& pilot, std::string_view mission,
         const std::vector<std::string>& heroes = {"charRook", "charEmber"}) {
  SCOPED_TRACE(mission);
  Seed();
  pilot.Start(mission, heroes);
  pilot.WaitUntilFighting();
  const float start = Clock::GetRealTime();
  pilot.WaitUntilDecided();
  // Printed for balancing.
  std::string health;
  for (const EntityHandle& hero : PlayerManagerComponent::GetLocal()->TagTeamInfo.Characters) {
    health += Format(" {0:F2}", hero.Find<HealthSimComponent>()->GetPercentHealth());
  }
  const TarvoShared::BattleResult result = *pilot.GetBattle().GetBattleResult();
  std::cout << Format("{0}: {1} stars after {2:F0} s, {3} defeated, health{4}\n", mission,
                      result.Stars, Clock::GetRealTime() - start, result.UnitsDefeated, health);
  pilot.WaitUntilHome();
  ExpectTheBackendToAgree(player, mission, result.Stars);
  return result.Stars;
}

int64_t GetWealth() {
  int64_t sum = 0;
  for (const auto& item : PlayerMetaUtils::GetInventoryItems()) sum += item->Quantity;
  return sum;
}

TEST(Mission, ABeginnerWhoNeverTakesCoverWinsTheFirstMission) {
  ScriptedPlayer player({.HasSplash = true});
  player.Look("splash", 2);
  player.WaitForStart();
  player.Pass(1.5);
  MissionPilot pilot(player);
  pilot.IsCareful = false;
  const int64_t wealth = GetWealth();

  Seed();
  pilot.Start("mission_bell_1");
  player.Look("leaving_home", 0.5);
  player.WaitFor("the wipe into the battle", [] { return Service::GetUserInput().IsEnabled(); });
  player.Look("intro");
  pilot.WaitUntilFighting();
  player.Look("fight", 6);
  pilot.WaitUntilDecided();
  player.Look("decided", 1);
  pilot.WaitUntilHome();
  player.WaitForBackend();

  const TarvoShared::BattleResult& result = *pilot.GetBattle().GetBattleResult();
  const int stars = result.Stars;
  EXPECT_GE(stars, 2);
  EXPECT_EQ(result.UnitsDefeated, 6);
  EXPECT_GT(result.ElapsedTime, 10'000);
  EXPECT_GT(result.Stats->front()->DamageDealt, 0);
  EXPECT_TRUE(pilot.GetBattle().GetMissionResults()->IsFirstTimeCompleted);
  EXPECT_GT(GetWealth(), wealth);
  player.Restart();
  EXPECT_EQ(PlayerMetaUtils::GetMissionStars("mission_bell_1"), stars);
}

TEST(Mission, TheLastEnemyOfAWaveLeavesCoverAndIsShown) {
  ScriptedPlayer player;
  Hands(player).Begin();
  player.ReleaseMouse();
  player.Pass(9.5);
  EXPECT_FALSE(player.Sees("The last one comes out!")) << "it has come alone";
  const auto fell_one_of = [&](size_t count) {
    const auto& clerks = GameService::GetSim().BattleContext->GetNonPlayerCharacters();
    player.WaitFor("the clerks", [&] { return clerks.size() == count; });
    clerks[0].Find<HealthSimComponent>()->SetCurrentHealth(0);
  };
  fell_one_of(1);
  fell_one_of(2);
  player.DragBetween({420, 400}, {900, 400}, 1);
  player.Look("away");
  player.WaitToSee("The last one comes out!");
  player.Look("found", 1);
  const Entity& clerk = *GameService::GetSim().BattleContext->GetNonPlayerCharacters()[0].Get();
  const Camera& camera = *GameService::Get().CameraManager->MainWorldCamera.GetCam();
  const Vector3 seen = camera.WorldToViewportPoint(CharacterUtils::GetEntityTargetPosition(clerk));
  EXPECT_TRUE(seen.Z > 0 && seen.X > 0.1F && seen.X < 0.9F) << seen.X;
  player.Look("near", 8);
}

TEST(Mission, IsWonAlthoughAnAllyStillStands) {
  ScriptedPlayer player({.TakesPictures = false});
  player.WaitForStart();
  MissionPilot pilot(player);
  pilot.Start("mission_bell_1");
  pilot.WaitUntilFighting();
  const EntityHandle ally = GameService::Get().SpawnManager->SpawnCharacter(
      {.Uid = "charTollClerk", .Rank = 1, .Level = 1, .Upgrades = 1, .GroupId = "group_a"});
  pilot.WaitUntilDecided();
  EXPECT_TRUE(ally.Find<HealthSimComponent>()->IsAlive());
  EXPECT_GT(pilot.GetBattle().GetBattleResult()->Stars, 0);
}

TEST(Mission, AHeroWhoStaysInCoverReachesNoObjective) {
  ScriptedPlayer player({.TakesPictures = false});
  player.WaitForStart();
  MissionPilot pilot(player);
  MissionPilot::WinFirstStory();
  pilot.Start("mission_demand_1");
  pilot.WaitUntilFighting();
  pilot.Rest();
  player.Pass(60);
  EXPECT_TRUE(player.Sees("0 of 3"));
}

TEST(Mission, NewHeroesWinTheFirstStoryAndMostOfTheSecond) {
  ScriptedPlayer player({.TakesPictures = false});
  player.WaitForStart();
  MissionPilot pilot(player);
  EXPECT_FALSE(CampaignUtils::LoadAdventureDetails().at(2).Missions);
  for (const char* mission : {"mission_bell_1", "mission_bell_2", "mission_bell_3"}) {
    EXPECT_TRUE(PlayerMetaUtils::IsMissionUnlocked(mission));
    EXPECT_GT(Play(player, pilot, mission), 0) << mission;
  }
  const auto stories = CampaignUtils::LoadAdventureDetails();
  EXPECT_GE(CampaignUtils::GetStarsEarned(stories.at(1)), 6);
  const auto missions = std::ranges::count_if(
      Service::GetContentDatabase().GetRows(SheetId::StoryMissions),
      [](const Row& row) { return row.GetInt(StoryMissionsColumnId::Story) == 2; });
  EXPECT_EQ(CampaignUtils::GetTotalStarsPossible(stories.at(2)), 3 * missions);
  EXPECT_TRUE(CampaignUtils::IsMissionLastInAdventure("mission_bell_3"));
  EXPECT_FALSE(CampaignUtils::IsMissionLastInAdventure("mission_bell_2_hard"));
  EXPECT_EQ(CampaignUtils::CreateAdventureDataForNextStory("mission_bell_3")->Adventure.Uid,
            "story_demand");

  EXPECT_GT(Play(player, pilot, "mission_demand_1"), 0);
  EXPECT_GT(Play(player, pilot, "mission_demand_2"), 0);
}

TEST(Mission, HeroesWithJustEnoughPowerWhoNeverTakeCoverLoseTheLastMission) {
  ScriptedPlayer player({.TakesPictures = false});
  player.GetServices().Grow({.CharacterLevel = 9, .HasAllMissions = true});
  player.WaitForStart();
  MissionPilot pilot(player);
  pilot.IsCareful = false;
  const int64_t wealth = GetWealth();
  EXPECT_EQ(Play(player, pilot, "mission_demand_3_hard"), 0);
  EXPECT_EQ(std::ranges::count_if(*pilot.GetBattle().GetBattleResult()->Stats,
                                  [](const auto& stats) { return stats->ShotsFired > 0; }),
            2);
  EXPECT_EQ(GetWealth(), wealth);
}

/// Resources that a battle must release.
struct Holdings {
  int Entities = Service::GetAssetManager().GetEntityCount();
  std::vector<std::string> Assets = Service::GetAssets().GetHeldAssetNames();
  int SimTimers = GetCurrentSimTimers().GetTimerCount();
  int ViewTimers = GetViewTimers().GetTimerCount();
  int TrueTimers = Service::GetTrueTimers().GetTimerCount();
  float TimeScale = Clock::GetTimeScale();

  std::string ToText() const {
    std::vector<Ref<Collider>> colliders;
    Scene::FindAll(colliders);
    std::string text =
        Format("{0} entities, {1} colliders, timers {2} {3} {4}, time x{5}\n", Entities,
               colliders.size(), SimTimers, ViewTimers, TrueTimers, TimeScale);
    for (const std::string& asset : Assets) {
      // These sound banks may be loaded as late as the first battle, and then stay loaded.
      if (asset != "AudioMain" && asset != "AudioFUE") text += asset + "\n";
    }
    return text;
  }
};

TEST(Mission, HeroesOfLevel20WinAllMissionsAndNoResourcesAreLeaked) {
  ScriptedPlayer player({.TakesPictures = false});
  player.GetServices().Grow({.CharacterLevel = 20, .HasAllMissions = true});
  player.WaitForStart();
  player.Pass(3);
  MissionPilot pilot(player);
  const std::string before = Holdings().ToText();

  const auto& missions = Service::GetContentDatabase().GetRows(SheetId::StoryMissions);
  ASSERT_GE(missions.size(), 10);
  for (const Row& mission : missions) {
    EXPECT_GT(Play(player, pilot, mission.GetUid()), 0) << mission.GetUid();
  }
  player.Click("ui_dialog_nav_top/HomeButton");
  player.Pass(3);
  EXPECT_EQ(Holdings().ToText(), before);
}

/// A mission can be started with a single hero, who must be able to win it.
TEST(Mission, OneHeroWithAllUpgradesWinsTheHardestMissions) {
  constexpr int kLevel = 20;
  const std::string hero = "charRook";
  ScriptedPlayer player({.TakesPictures = false});
  player.GetServices().Grow({.IsRich = true, .CharacterLevel = kLevel, .HasAllMissions = true});
  player.WaitForStart();
  const auto get_tiers = [&] {
    return *PlayerMetaUtils::GetCharacterDataIfUnlocked(hero)->SlotTiers;
  };
  for (int slot = 0; slot < std::ssize(get_tiers()); slot++) {
    for (int tier = get_tiers()[static_cast<size_t>(slot)]; tier > 0 && tier < kLevel; tier++) {
      const std::string item = PlayerMetaUtils::GetOwnedCharacterUpgradeItem(hero, slot);
      ASSERT_TRUE(PlayerMetaUtils::UpgradeCharacterSlot(hero, slot, item)) << slot << " " << tier;
    }
  }
  player.WaitForBackend();
  MissionPilot pilot(player);
  for (const char* mission : {"mission_bell_3_hard", "mission_demand_3", "mission_demand_1_hard",
                              "mission_demand_2_hard", "mission_demand_3_hard"}) {
    EXPECT_GT(Play(player, pilot, mission, {hero}), 0) << mission;
  }
}

TEST(Mission, IsLostWhenItsTimeRunsOutAndCanBeGivenUp) {
  ScriptedPlayer player({.TakesPictures = false});
  player.GetServices().Grow({.CharacterLevel = 20, .HasAllMissions = true});
  player.WaitForStart();
  MissionPilot pilot(player);
  pilot.IsFlying = false;
  EXPECT_EQ(Play(player, pilot, "mission_demand_2"), 0);
  EXPECT_LE(pilot.GetBattle().GetBattleResult()->TimeRemaining, 1);

  pilot.Start("mission_bell_1");
  pilot.WaitUntilFighting();
  pilot.GetBattle().OnQuitBattlePromptShown();
  SimTimer step;
  step.Start(50, [] {});
  player.Pass(3);
  EXPECT_TRUE(step.IsRunning()) << "the battle stands still";
  pilot.GetBattle().OnQuitBattlePromptClosed(true);
  pilot.WaitUntilHome();
  ExpectTheBackendToAgree(player, "mission_bell_1", 0);
  EXPECT_TRUE(pilot.GetBattle().GetBattleResult()->PlayerQuit);
  EXPECT_EQ(pilot.GetBattle().GetBattleResult()->Stars, 0);
}

/// Stops the battle's clock until this device has loaded, however long that takes.
class AwaitLoading {
 public:
  AwaitLoading() {
    events_.OnClient(EventId::CharacterSetupFinished, [this] {
      events_.Clear();
      SimTimeEngine& clock = Service::GetSim().GetSimTime();
      clock.ScaleTime(0);
      frames_.Start([this, &clock](float) {
        const auto* hero = GameService::GetView().LocalPlayerCharacter.Find<LoadingSimComponent>();
        if (!hero || hero->GetCurrentProgress() < LoadingSimComponent::LOADED) return;
        clock.ScaleTime(1);
        frames_.Stop();
      });
    });
  }

 private:
  TrueFrameTicker frames_;
  EventObservers events_;
};

/// Plays a mission, and returns a hash of the state after each step, from the first enemy on.
std::vector<uint64_t> Record(ScriptedPlayer& player, RandSimSeed seed, double frame_seconds) {
  MissionPilot pilot(player);
  pilot.IsFlying = false;
  std::vector<uint64_t> hashes;
  const AwaitLoading await_loading;
  SimTimer steps;
  EventObservers events;
  // The simulation uses no random numbers before this event.
  events.OnClient(EventId::BattleConnected, [&] { Seed(seed); });
  // Heroes would look where the camera does, but a game without a view has no camera.
  events.OnClient(EventId::CharacterSetupFinished, [](Entity& entity) {
    if (CharacterUtils::IsPlayer(entity)) entity.Get<LookSimComponent>()->HookToDisable();
  });
  events.OnClient(EventId::ScriptLevelStarted, [&] { pilot.GetBattle().RunEndBattleTimer(); });
  events.OnClient(EventId::HudWaveCounterUpdated, [&] {
    if (std::exchange(pilot.IsFlying, true)) return;
    for (const EntityHandle& hero : PlayerManagerComponent::GetLocal()->TagTeamInfo.Characters) {
      hero.Find<LookSimComponent>()->UnhookToEnable();
    }
  });
  // Begins at the first enemy, since the length of the briefing depends on the frames.
  steps.StartRepeating(50, [&] {
    if (pilot.IsFlying && !BattleManager::HasMissionEnded()) hashes.push_back(HashSimState());
  });
  pilot.Start("mission_bell_1_hard");
  pilot.WaitUntilFighting();
  for (int frame = 0; frame < 20'000 && !BattleManager::HasMissionEnded(); frame++) {
    player.Step(frame_seconds);
  }
  steps.Stop();
  pilot.WaitUntilHome();
  return hashes;
}

/// `.ci/run` compares the file that this leaves with those of the other builds.
TEST(Mission, IsTheSameToTheBitInAllBuilds) {
  const auto record = [](RandSimSeed seed, double frame_seconds, bool is_seen = false) {
    ScriptedPlayer player(
        {.Settings = {Format("IsViewDisabled={0}", !is_seen)}, .TakesPictures = false});
    player.GetServices().Grow({.CharacterLevel = 8, .HasAllMissions = true});
    player.WaitForStart();
    return Record(player, seed, frame_seconds);
  };
  const std::vector<uint64_t> hashes = record({7, 11}, 0.37);
  ASSERT_GT(hashes.size(), 500);
  std::ofstream file(GetBuildFolder() + "/mission_hashes");
  for (const uint64_t hash : hashes) file << std::hex << hash << "\n";

  const std::vector<uint64_t> again = record({7, 11}, 1 / 60.0);
  EXPECT_EQ(std::ranges::mismatch(hashes, again).in1 - hashes.begin(), hashes.size())
      << "the step in which they part, with other frames";
  const std::vector<uint64_t> seen = record({7, 11}, 0.05, /*is_seen=*/true);
  EXPECT_EQ(std::ranges::mismatch(hashes, seen).in1 - hashes.begin(), hashes.size())
      << "the step in which they part, with a view";
  EXPECT_NE(record({7, 12}, 0.37).back(), hashes.back());
}

}  // namespace
}  // namespace Vantor
