// Missions disturbed by the player, by simultaneous events, and by damaged files.

#include <gtest/gtest.h>

#include "battle/flow/campaign_battle_manager.h"
#include "battle/states/battle_state.h"
#include "battle/states/map_loader_context.h"
#include "battle/states/state_transitioner.h"
#include "camera_input/input_manager.h"
#include "combat/health/damage_manager.h"
#include "combat/health/health_sim_component.h"
#include "content/content_database.h"
#include "content/lang.h"
#include "content/sheet_writer.h"
#include "game/game_service.h"
#include "game/payloads/mission_payloads.h"
#include "match/battle_context.h"
#include "match/battle_settings.h"
#include "platform/input/key_code.h"
#include "platform/system/clock.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/model/battle_result.h"
#include "screens/base/loading_screens.h"
#include "teams/battle_results_tracker.h"
#include "teams/player_manager_component.h"
#include "testing/play/mission_pilot.h"
#include "testing/play/scripted_player.h"
#include "ui/framework/screen_manager.h"

namespace Vantor {
namespace {

constexpr std::string_view kMission = "mission_bell_1";

/// Events from all stages of a battle. Tests disturb it after each of them.
constexpr EventId kStations[] = {EventId::WipeOutStarted,
                                 EventId::BattleStateEntered,
                                 EventId::BattleConnected,
                                 EventId::CharacterCreated,
                                 EventId::BattleMapAssetsLoaded,
                                 EventId::AllPlayersFinishedLoading,
                                 EventId::MapLoaded,
                                 EventId::WipeInStarted,
                                 EventId::HudWaveCounterUpdated,
                                 EventId::MissionCompleted,
                                 EventId::BattleEndSequenceCompleted,
                                 EventId::BattleManagerReadyToExit};

/// Counts an event of the running game, which must outlive this.
struct Count {
  explicit Count(EventId id) {
    Events.OnClient(id, [this] { Value++; });
  }

  int Value = 0;
  EventObservers Events;
};

void Decide(char winner) {
  MissionCompleteEventInfo info;
  info.WinTeam = winner;
  SendClientEvent(EventId::ScriptLevelCompleted, info);
}

/// Starts a mission, wins it if need be, and returns once the event `station` has been sent.
void PlayUntil(ScriptedPlayer& player, EventId station) {
  const Count reached(station);
  const Count waves(EventId::HudWaveCounterUpdated);
  MissionPilot pilot(player);
  pilot.IsFlying = false;
  // While the title is open, a mission starts without a wipe.
  player.WaitFor("the title to go",
                 [] { return !Service::GetScreenManager().GetScreen<TitleScreen>(); });
  pilot.Start(kMission);
  player.WaitFor("the station", [&] {
    if (reached.Value == 0 && waves.Value > 0) Decide('a');
    if (reached.Value == 0 && player.Sees(MissionPilot::CONTINUE_BUTTON)) {
      player.Click(MissionPilot::CONTINUE_BUTTON);
    }
    return reached.Value > 0;
  });
}

void ExpectToBeAtHome(ScriptedPlayer& player) {
  MissionPilot(player).WaitUntilHome();
  player.WaitForBackend();
  EXPECT_TRUE(Service::GetUserInput().IsEnabled());
  EXPECT_EQ(Clock::GetTimeScale(), 1);
  EXPECT_FALSE(GameService::GetSim().BattleContext);
}

TEST(DisturbedMission, IsRecordedOnceWheneverThePlayerGivesUp) {
  ScriptedPlayer player({.TakesPictures = false});
  player.WaitForStart();
  for (const EventId station : kStations) {
    SCOPED_TRACE(static_cast<int>(station));
    const Count booked(EventId::CampaignMissionRewardsApplied);
    PlayUntil(player, station);
    // Tries this repeatedly, since a mission can't be given up before it has a hero.
    player.WaitFor("the mission to be given up", [&] {
      if (BattleManager* battle = GameService::Get().BattleManager.get()) {
        battle->OnQuitBattlePromptShown();
        battle->OnQuitBattlePromptClosed(true);
      }
      return booked.Value > 0;
    });
    ExpectToBeAtHome(player);
    EXPECT_EQ(booked.Value, 1);
  }
}

TEST(DisturbedMission, ContinuesAfterTheWindowHasLostFocus) {
  ScriptedPlayer player({.TakesPictures = false});
  player.WaitForStart();
  for (const EventId station : kStations) {
    SCOPED_TRACE(static_cast<int>(station));
    const Count booked(EventId::CampaignMissionRewardsApplied);
    PlayUntil(player, station);
    Application::SetFocused(false);
    player.Pass(5);
    // The battle must also be paused if it has only begun in the background.
    if (station == EventId::WipeOutStarted) {
      EXPECT_EQ(Clock::GetTimeScale(), 0);
    }
    Application::SetFocused(true);
    if (booked.Value == 0) {
      MissionPilot(player).WaitUntilFighting();
      Decide('a');
    }
    ExpectToBeAtHome(player);
    EXPECT_EQ(booked.Value, 1);
  }
}

TEST(DisturbedMission, TimeStopsWhileTheWindowHasNoFocusOrTheQuitPromptIsOpen) {
  ScriptedPlayer player({.TakesPictures = false});
  player.WaitForStart();
  PlayUntil(player, EventId::HudWaveCounterUpdated);
  Application::SetFocused(false);
  // The window is hidden, and then shown behind another one.
  for (const bool is_hidden : {true, false}) {
    Application::SetPaused(is_hidden);
    player.Pass(0.2);
    EXPECT_EQ(Clock::GetTimeScale(), 0);
  }
  Application::SetFocused(true);
  player.Pass(0.2);
  EXPECT_EQ(Clock::GetTimeScale(), 1);

  MissionPilot::GetBattle().OnQuitBattlePromptShown();
  for (const bool is_focused : {false, true}) {
    Application::SetFocused(is_focused);
    player.Pass(0.2);
    EXPECT_EQ(Clock::GetTimeScale(), 0);
  }
  MissionPilot::GetBattle().OnQuitBattlePromptClosed(false);
  EXPECT_EQ(Clock::GetTimeScale(), 1);
}

TEST(DisturbedMission, AllowsAReloadOrAQuitAtEveryStage) {
  ScriptedPlayer player({.TakesPictures = false});
  player.WaitForStart();
  for (const EventId station : kStations) {
    SCOPED_TRACE(static_cast<int>(station));
    PlayUntil(player, station);
    SendClientEvent(EventId::AlertReloadButtonClicked);
    player.WaitForStart();
    ExpectToBeAtHome(player);
    PlayUntil(player, station);
    player.Restart();
  }
}

TEST(DisturbedMission, IsCompletedAlthoughEventObserversThrow) {
  ScriptedPlayer player({.TakesPictures = false});
  player.WaitForStart();
  player.Expect("A broken observer");
  const Count booked(EventId::CampaignMissionRewardsApplied);
  EventObservers events;
  std::vector<EventId> ids(std::begin(kStations), std::end(kStations));
  // These events are sent on the way home.
  ids.insert(ids.end(), {EventId::MainMenuShown, EventId::UIScreenOpened});
  for (const EventId id : ids) {
    events.OnClient(
        id, [] { throw Exception("A broken observer"); }, EventPriority::BeforeDefault);
  }
  PlayUntil(player, EventId::MissionCompleted);
  ExpectToBeAtHome(player);
  EXPECT_EQ(booked.Value, 1);
}

TEST(DisturbedMission, LeadsHomeEvenIfItEndsWithoutResults) {
  ScriptedPlayer player({.TakesPictures = false});
  player.WaitForStart();
  player.Expect("The mission has ended without results");
  player.Allow("playerManager missing results");
  MissionPilot pilot(player);
  pilot.Start(kMission);
  pilot.WaitUntilFighting();
  EventObservers events;
  events.OnClient(
      EventId::MissionCompleted, [] { return EatResponse::Eaten; }, EventPriority::BeforeDefault);
  Decide('a');
  ExpectToBeAtHome(player);
}

TEST(DisturbedMission, TheFirstWinnerDecidedInAStepIsFinal) {
  ScriptedPlayer player({.TakesPictures = false});
  player.WaitForStart();
  const Count booked(EventId::CampaignMissionRewardsApplied);
  const auto get_stars_after = [&](const std::function<void()>& step) {
    MissionPilot pilot(player);
    pilot.IsFlying = false;
    pilot.Start(kMission);
    pilot.WaitUntilFighting();
    SimTimer timer;
    timer.Start(0, step);
    player.WaitFor("the decision", BattleManager::HasMissionEnded, 5);
    ExpectToBeAtHome(player);
    return pilot.GetBattle().GetBattleResult()->Stars;
  };
  const auto kill_heroes = [] {
    for (const EntityHandle& hero : PlayerManagerComponent::GetLocal()->TagTeamInfo.Characters) {
      DamageManager::DamageEntity(1'000'000, *hero.Get(), {});
    }
  };
  EXPECT_EQ(get_stars_after(kill_heroes), 0);
  EXPECT_EQ(get_stars_after([&] {
              Decide('a');
              kill_heroes();
              Decide('b');
            }),
            3);
  EXPECT_EQ(booked.Value, 2);
}

TEST(Defeat, IsPossibleBeforeAndAfterTheBossAppears) {
  ScriptedPlayer player({.TakesPictures = false});
  player.GetServices().Grow({.CharacterLevel = 20, .HasAllMissions = true});
  player.WaitForStart();
  const auto is_scene = [] { return !GameService::Get().BattleSettings->ActiveCinematics.empty(); };
  const auto kill = [](const EntityHandle& fighter) {
    DamageManager::DamageEntity(1'000'000, *fighter.Get(), {});
  };
  for (const bool is_in_scene : {false, true}) {
    SCOPED_TRACE(is_in_scene);
    MissionPilot pilot(player);
    pilot.IsFlying = false;
    pilot.Start("mission_bell_3", {"charRook"});
    pilot.WaitUntilFighting();
    const Count columns(EventId::HudWaveCounterUpdated);
    std::ranges::for_each(GameService::GetSim().BattleContext->GetNonPlayerCharacters(), kill);
    player.WaitFor("the clerks to fall",
                   [&] { return is_in_scene ? is_scene() : columns.Value > 0; });
    kill(GameService::GetView().LocalPlayerCharacter);
    player.Pass(2);
    EXPECT_EQ(is_scene(), is_in_scene);
    EXPECT_EQ(BattleManager::HasMissionEnded(), !is_in_scene);
    if (is_in_scene) {
      player.WaitFor("its end", [&] { return !is_scene(); });
      // The boss now shuts himself in, and would come out 15 seconds later.
      auto& health = *GameService::GetView().LocalPlayerCharacter.Find<HealthSimComponent>();
      health.SetInvulnerable(true);
      for (const EntityHandle& machine :
           GameService::GetSim().BattleContext->GetNonPlayerCharacters()) {
        DamageManager::DamageEntity(machine.Find<HealthSimComponent>()->GetMaxHealth() * 2 / 5,
                                    *machine.Get(), {});
      }
      player.Pass(14.5);
      health.SetInvulnerable(false);
      kill(GameService::GetView().LocalPlayerCharacter);
      player.Pass(1);
      EXPECT_FALSE(player.Sees(Service::GetLang().Get("talk_auditor_opens")));
    }
    ExpectToBeAtHome(player);
    EXPECT_EQ(pilot.GetBattle().GetBattleResult()->Stars, 0);
  }
}

TEST(Defeat, StopsTheBossFromTalking) {
  ScriptedPlayer player({.TakesPictures = false});
  player.GetServices().Grow({.CharacterLevel = 20, .HasAllMissions = true});
  player.WaitForStart();
  const auto says = [&](std::string_view text_id) {
    return player.Sees(Service::GetLang().Get(text_id));
  };
  MissionPilot pilot(player);
  pilot.IsFlying = false;
  pilot.Start("mission_bell_3", {"charRook"});
  pilot.WaitUntilFighting();
  player.WaitFor("the Auditor to shut himself in", [&] {
    for (const EntityHandle& machine :
         GameService::GetSim().BattleContext->GetNonPlayerCharacters()) {
      DamageManager::DamageEntity(30, *machine.Get(), {});
    }
    return says("talk_auditor_shuts");
  });
  DamageManager::DamageEntity(1'000'000, *GameService::GetView().LocalPlayerCharacter.Get(), {});
  player.WaitToSee(MissionPilot::CONTINUE_BUTTON);
  for (int i = 0; i < 150; i++) {
    player.Pass(0.1);
    ASSERT_FALSE(says("talk_auditor_opens"));
  }
}

/// Plays "mission_bell_3" until its boss falls. A cinematic follows, and only then the mission
/// ends.
void DefeatTheAuditor(ScriptedPlayer& player) {
  MissionPilot pilot(player);
  pilot.Start("mission_bell_3");
  pilot.WaitUntilFighting();
  const Count fallen(EventId::BossDefeated);
  player.WaitFor(
      "the boss to fall",
      [&] {
        const auto machines = GameService::GetSim().BattleContext->GetNonPlayerCharacters();
        for (const EntityHandle& machine : machines) {
          DamageManager::DamageEntity(30, *machine.Get(), {});
        }
        return fallen.Value > 0;
      },
      MissionPilot::LONGEST_MISSION);
}

TEST(Victory, CannotBeGivenUpOnceTheBossHasFallen) {
  ScriptedPlayer player({.TakesPictures = false});
  player.GetServices().Grow({.HasAllMissions = true});
  player.WaitForStart();
  DefeatTheAuditor(player);
  // The player tries to skip the scene that follows.
  player.Press(KeyCode::ESCAPE);
  EXPECT_FALSE(player.Sees("Whoever leaves now has lost it"));
  ExpectToBeAtHome(player);
  EXPECT_GT(MissionPilot::GetBattle().GetBattleResult()->Stars, 0);
}

TEST(Victory, CountsEvenIfTheWindowIsClosedBeforeTheFinalCinematicEnds) {
  ScriptedPlayer player({.TakesPictures = false});
  player.WaitForStart();
  for (const char* mission : {"mission_bell_1", "mission_bell_2"}) MissionPilot::Win(mission);
  DefeatTheAuditor(player);
  player.Pass(1);
  player.Restart();
  EXPECT_GT(PlayerMetaUtils::GetMissionStars("mission_bell_3"), 0);
}

TEST(Victory, TheLeadersRemainingHealthDecidesTheNumberOfStars) {
  ScriptedPlayer player({.TakesPictures = false});
  player.WaitForStart();
  MissionPilot pilot(player);
  for (const auto& [percent_lost, stars] : {std::pair(30, 3), {36, 2}, {70, 1}, {100, 1}}) {
    pilot.Start(kMission);
    pilot.WaitUntilFighting();
    Entity& leader = *PlayerManagerComponent::GetLocal()->TagTeamInfo.GetCharacterAt(0);
    DamageManager::DamageEntity(
        leader.Get<HealthSimComponent>()->GetMaxHealth() * percent_lost / 100, leader, {});
    Decide('a');
    // Damage after the decision, such as by a shot in flight, must not change the stars.
    DamageManager::DamageEntity(leader.Get<HealthSimComponent>()->GetMaxHealth() / 2, leader, {});
    player.Pass(1);
    EXPECT_EQ(PlayerManagerComponent::GetLocal()->GetBattleResultsTracker().GetStarsEarned(),
              stars);
    pilot.WaitUntilHome();
    EXPECT_EQ(pilot.GetBattle().GetBattleResult()->Stars, stars) << percent_lost;
  }
}

TEST(PreloadedMission, ReplacesTheMissionPreloadedBefore) {
  ScriptedPlayer player({.TakesPictures = false});
  player.WaitForStart();
  MissionPilot pilot(player);
  GameService::Get().BattleSettings->CampaignCharacters = {"charRook"};
  MapLoaderContext context;
  for (const char* mission : {"mission_demand_3", "mission_bell_1"}) {
    context.StartBattlePreparation([mission] { return BattleState::CreateForMission(mission); });
    player.Pass(0.5);
  }
  GameService::Get().StateTransitioner->TransitionToState(context.TakeBattleState());
  pilot.WaitUntilHome();
  EXPECT_GT(PlayerMetaUtils::GetMissionStars(kMission), 0);
}

TEST(ChainedMissions, FollowEachOtherWithoutEndSequenceOrHome) {
  ScriptedPlayer player({.TakesPictures = false});
  player.WaitForStart();
  MissionPilot pilot(player);
  pilot.Start(kMission);
  pilot.WaitUntilFighting();
  const Count entered(EventId::BattleStateEntered);
  const Count shows(EventId::BattleCinematicTimeSlowStarted);
  EventObservers events;
  events.OnClient(EventId::BattleManagerReadyToExit, [&] {
    events.Clear();
    pilot.Start("mission_bell_2");
  });

  // The script node `LoadMissionTutorialNode` can suppress the transition, too.
  GameService::Get().BattleSettings->IsEndTransitionSuppressed = true;
  MissionCompleteEventInfo info;
  info.WinTeam = 'a';
  info.SuppressEndSequence = info.SuppressEndScreen = true;
  SendClientEvent(EventId::ScriptLevelCompleted, info);
  player.WaitFor(
      "the next mission", [&] { return entered.Value == 1; }, 3);
  EXPECT_EQ(shows.Value, 0);
  ExpectToBeAtHome(player);
  EXPECT_EQ(shows.Value, 1);
  EXPECT_GT(PlayerMetaUtils::GetMissionStars("mission_bell_2"), 0);
}

struct Damage {
  const char* Files;
  const char* Complaint;
  bool CanBePlayed;
};

class DamagedMission : public testing::TestWithParam<Damage> {};

TEST_P(DamagedMission, IsPlayedWithMissingPartsOrLeftWithAnError) {
  ScriptedPlayer player({.TakesPictures = false, .DamagedFiles = GetParam().Files});
  player.Expect(GetParam().Complaint);
  player.Allow("");
  player.WaitForStart();
  MissionPilot pilot(player);
  pilot.Start(kMission);
  if (GetParam().CanBePlayed) {
    pilot.WaitUntilFighting();
    player.Pass(10);
    Decide('a');
  }
  ExpectToBeAtHome(player);
  if (!GetParam().CanBePlayed) player.WaitToSee("The match could not be loaded. Please try again.");
  EXPECT_EQ(PlayerMetaUtils::GetMissionStars(kMission) > 0, GetParam().CanBePlayed);
}

INSTANTIATE_TEST_SUITE_P(
    Files, DamagedMission,
    testing::Values(Damage{"vexquay", "Map map_bell_1 failed to load", false},
                    Damage{"script_mission_bell_1", "has no level script to run", false},
                    Damage{"script_mission_rules", "has no level script to run", false},
                    Damage{"npc_rifleman", "Loading behavior failed", true},
                    Damage{"characters.", "char", true}, Damage{"effects.", "fx_", true},
                    Damage{"light.", "Light Pack failed to load for map", true},
                    Damage{"audio_main.", "audio_main", true}, Damage{"ui_hud.", "ui_hud", true},
                    Damage{"ui_mission_intro.", "ui_mission_intro", true},
                    Damage{"ui_battle_endvfx.", "ui_battle_endvfx", true},
                    Damage{"ui_battle_end_pve.", "ui_battle_end_pve", true}));

TEST(MissionWhoseScriptNeverBegins, IsLeftWithAnError) {
  ScriptedPlayer player({.TakesPictures = false});
  player.WaitForStart();
  ASSERT_TRUE(Service::GetContentDatabase().ApplyPatch(WriteSheetFile(std::vector<SheetSource>{
      {.Name = "Maps",
       .Columns = {{"Uid"}, {"OverrideScriptId"}},
       .Rows = {{std::string("map_bell_1"), std::string("script_mission_rules")}}}})));
  MissionPilot::Start(kMission);
  // As if the script was to wipe the loading screen away itself.
  GameService::Get().StateTransitioner->SetNextStateTransitionWipeEnabled(false);
  player.WaitToSee("The match could not be loaded. Please try again.", 60);
  ExpectToBeAtHome(player);
}

TEST(MissionWithoutHeroes, IsLeftWithAnError) {
  ScriptedPlayer player({.TakesPictures = false});
  player.WaitForStart();
  player.Expect("No player character selection to spawn");
  MissionPilot::Start(kMission, {});
  ExpectToBeAtHome(player);
}

}  // namespace
}  // namespace Vantor
