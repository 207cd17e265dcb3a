// The way into a match of the arena, by clicks.

#include <gtest/gtest.h>

#include "backend/args/battle_args.h"
#include "battle/flow/arena_battle_manager.h"
#include "battle/flow/battle_manager.h"
#include "game/event_observers.h"
#include "game/exit_code.h"
#include "game/game_service.h"
#include "match/battle_match_info.h"
#include "platform/input/key_code.h"
#include "platform/ui/event_system.h"
#include "player_meta/arena_data_manager.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/model/arena.h"
#include "player_model/model/battle_result.h"
#include "player_model/model/loot.h"
#include "player_model/model/player_model.h"
#include "player_model/rules/arena_rules.h"
#include "screens/arena/pvp_hud_tutorial_screen.h"
#include "screens/arena/pvp_transition_screen.h"
#include "screens/home/home_menus_manager.h"
#include "testing/play/mission_pilot.h"
#include "testing/play/scripted_player.h"

namespace Vantor {
namespace {

const std::vector<std::string> kTeam = {"charRook", "charEmber", "charMarrow"};

void ChooseTeam(ScriptedPlayer& player) {
  player.Click("ui_pvp_lobby/BtnChangeTeamTemplate");
  for (const std::string& hero : kTeam) player.Click("ui_pvp_lobby/CharSelectListBox/" + hero);
}

/// Steps until a few seconds before `time`, so that `time` can come in a frame of the usual length,
/// as it does for players.
void PassUntilJustBefore(ScriptedPlayer& player, int64_t time) {
  const auto get_seconds_left = [&] {
    PlayerMetaUtils::UpdateTime();
    return static_cast<double>(time - PlayerMetaUtils::GetTime()) / 1000;
  };
  while (get_seconds_left() > 10) player.Step(std::min(get_seconds_left() - 5, 3600.0));
}

TEST(ArenaLobby, LeadsToAMatchAgainstABot) {
  ScriptedPlayer player;
  player.WaitForStart();
  player.Click("ui_main_menu/arena");
  player.WaitToSee("ui_pvp_lobby");
  player.Look("lobby", 1);
  player.Click("ui_pvp_lobby/BtnChangeTeamTemplate");
  player.Look("chooser", 1);
  for (const std::string& hero : kTeam) player.Click("ui_pvp_lobby/CharSelectListBox/" + hero);
  player.Look("team", 1);
  player.Click("ui_pvp_lobby/TabSquadTemplate");
  player.Look("squads", 1);
  player.Click("ui_pvp_lobby/BtnCloseTemplate");
  player.Look("ready", 1);
  player.Click("ui_pvp_lobby/BtnPlayTemplate");
  player.WaitToSee("ui_matchmaking");
  player.Look("search", 1);
  EXPECT_EQ(PlayerMetaUtils::GetCharacterSelection(), kTeam);

  player.Click("ui_matchmaking/BtnCancelTemplate");
  player.WaitToSee("ui_pvp_lobby");
  // The lobby forgets the team whenever it is hidden.
  ChooseTeam(player);
  player.Click("ui_pvp_lobby/BtnPlayTemplate");
  player.WaitToSee("Found somebody!", 60);
  EXPECT_EQ(PlayerMetaUtils::GetCharacterSelection(), kTeam);
  player.Look("found", 1);
  MissionPilot pilot(player);
  player.WaitUntilGone("ui_matchmaking");
  player.Look("battle", 1);
  pilot.WaitUntilDecided();
  player.WaitToSee(MissionPilot::ARENA_CONTINUE_BUTTON);
  player.Pass(7);
  pilot.WaitUntilHome(MissionPilot::ARENA_CONTINUE_BUTTON);
  player.Look("back", 1);
  // The lobby is ready for the next match.
  ChooseTeam(player);
  player.Click("ui_pvp_lobby/BtnPlayTemplate");
  player.WaitToSee("Found somebody!", 60);
}

TEST(ArenaLobby, AMatchLostWhileTheGameWasClosedIsReportedAtTheNextStartOrSearch) {
  ScriptedPlayer player({.TakesPictures = false});
  player.WaitForStart();
  for (const bool is_decided_at_start : {true, false}) {
    player.Click("ui_main_menu/arena");
    ChooseTeam(player);
    player.Click("ui_pvp_lobby/BtnPlayTemplate");
    player.WaitUntilGone("ui_pvp_lobby");
    player.WaitFor("the match", [] { return GameService::Get().BattleManager != nullptr; });
    TarvoShared::BattleEndArgs defeat;
    defeat.RoomName = GameService::Get().BattleManager->GetMatchInfo()->Room;
    defeat.WinningSideOfMap = "b";
    player.Quit();
    const auto decide = [&] {
      player.GetServices().Send("external2.battle.end", std::move(defeat));
    };
    if (is_decided_at_start) decide();
    player.Launch();
    if (!is_decided_at_start) {
      player.Click("ui_main_menu/arena");
      ChooseTeam(player);
      decide();
      player.Click("ui_pvp_lobby/BtnPlayTemplate");
    }
    player.WaitToSee("Your last match ended without you, and is lost. Trophies: -16");
    player.Click("ui_dialog_small/BtnPrimaryTemplate");
  }
  player.WaitToSee("ui_pvp_lobby/BtnPlayTemplate");
}

TEST(ArenaLobby, ANewSearchAfterALostConnectionShowsNoLoadingBar) {
  ScriptedPlayer player;
  player.WaitForStart();
  player.Click("ui_main_menu/arena");
  ChooseTeam(player);
  player.Click("ui_pvp_lobby/BtnPlayTemplate");
  player.WaitToSee("ui_matchmaking/LoadingBarTemplate", 60);
  dynamic_cast<ArenaBattleManager&>(*GameService::Get().BattleManager)
      .OnDisconnect(ExitCode::ConnectionLost);
  player.Click("Find a match");
  player.WaitToSee("Looking for somebody …");
  player.Look("next search", 2);
  EXPECT_FALSE(player.Sees("ui_matchmaking/LoadingBarTemplate"));
}

/// `line`: the value of the option "--bad-network".
void SearchOver(const char* line, std::string_view warning, std::string_view report) {
  const TemporaryFolder folder;
  TestServices services(folder.GetPath(), {.ShippedFolder = GetSampleContent(),
                                           .Arguments = {"--bad-network", line}});
  ScriptedPlayer player({.TakesPictures = false, .Services = &services});
  player.WaitForStart();
  player.Click("ui_main_menu/arena");
  ChooseTeam(player);
  player.Click("ui_pvp_lobby/BtnCloseTemplate");
  player.Click("ui_pvp_lobby/BtnPlayTemplate");
  player.WaitToSee("ui_matchmaking");
  GameService::Get()
      .HomeMenusManager->GetScreen<PvPTransitionScreen>(ScreenTypes::ArenaMatchmaking)
      ->StartPingTimer();
  player.WaitToSee(warning);
  EXPECT_TRUE(player.HasLogged(report));
}

TEST(ArenaLobby, ShowsAndReportsASlowConnection) {
  SearchOver("0,150,0,1", "Your connection is slow.", "tier1:poor_connection tier2:yellow");
}

TEST(ArenaLobby, ShowsAndReportsAConnectionThatIsTooSlow) {
  SearchOver("0,300,0,1", "Your connection is too slow for a fair match.",
             "tier1:poor_connection tier2:red");
}

TEST(ArenaLobby, IsRecreatedAfterEachMatchWhenMemoryIsShort) {
  ScriptedPlayer player({.TakesPictures = false});
  player.WaitForStart();
  player.Reach("ui_main_menu/arena");
  player.ForgetScreens();
  MissionPilot pilot(player);
  player.Click("ui_main_menu/arena");
  for (int match = 0; match < 2; match++) {
    ChooseTeam(player);
    player.Click("ui_pvp_lobby/BtnPlayTemplate");
    player.WaitToSee("Found somebody!", 60);
    player.WaitUntilGone("ui_matchmaking");
    EXPECT_FALSE(GameService::Get().HomeMenusManager->IsLoaded());
    pilot.WaitUntilDecided();
    player.WaitToSee(MissionPilot::ARENA_CONTINUE_BUTTON);
    player.Pass(7);
    pilot.WaitUntilHome(MissionPilot::ARENA_CONTINUE_BUTTON);
  }
}

TEST(ArenaLobby, ShowsTheRewardsOfThisAndTheLastSeason) {
  ScriptedPlayer player;
  player.GetServices().Grow({.Rating = 1000, .ArenaWins = 26});
  player.WaitForStart();
  player.Click("ui_main_menu/arena");
  player.Look("lobby", 1);
  EXPECT_EQ(player.Read("LadderRankLabel"), "1");
  const std::string keepsakes = player.Read("ui_pvp_lobby/ShardAmountLabel");
  player.Click("ui_pvp_lobby/Take it");
  player.WaitUntilGone("ui_pvp_lobby/Take it");
  EXPECT_EQ(player.Read("MilestoneProgressLabel"), "26/40");
  EXPECT_NE(player.Read("ui_pvp_lobby/ShardAmountLabel"), keepsakes) << "he has won ten";

  player.Click("ui_pvp_lobby/MilestoneButton");
  player.Look("milestones", 1);
  player.Click("ui_pvp_milestone_reward/Milestone5Template");
  player.WaitToSee("ui_milestone_reward_tooltip/RewardsListBox");
  player.Look("tooltip");
  player.Press(KeyCode::ESCAPE);
  player.WaitUntilGone("ui_pvp_milestone_reward");
  player.WaitUntilGone("ui_milestone_reward_tooltip");

  player.Click("ui_pvp_lobby/LadderButton");
  player.Look("ladder", 1);
  EXPECT_EQ(player.Count("ui_pvp_ladder/ListListBox/ui_template_pvp_ladder_listItem"), 1);
  player.Click("ui_pvp_ladder/BtnViewAllRewardsTemplate");
  player.Look("places", 1);
  player.Click("ui_template_popup/BackButton");
  player.WaitToSee("ui_pvp_ladder");
  player.Press(KeyCode::ESCAPE);
  player.WaitUntilGone("ui_pvp_ladder");

  const int tokens = PlayerMetaUtils::GetInventoryQuantity("item_cur_pvp");
  player.Click("ui_dialog_nav_top/HomeButton");
  PassUntilJustBefore(player, PlayerMetaUtils::GetArenaEventDetails()->EndTime);
  // Requests of the long frames have timed out, and are sent again.
  player.WaitFor(
      "the end of the season", [] { return !PlayerMetaUtils::GetPreviousArenaEventId().empty(); },
      180);
  player.Click("ui_main_menu/arena");
  player.WaitToSee("ui_arena_rewards");
  player.Look("results", 1);
  EXPECT_FALSE(player.Sees("ui_dialog_nav_top"));
  EXPECT_EQ(player.Read("ui_arena_rewards/RankLabel"), "1");
  player.Click("ui_arena_rewards/Vesper");
  player.Reach("Go on");
  EXPECT_FALSE(player.Sees("ui_dialog_nav_top")) << "its arrows would do nothing";
  player.Click("Go on");
  player.Look("won", 1);
  player.Click("ui_arena_rewards/BtnConfirmTemplate");
  player.WaitToSee("ui_dialog_nav_top");
  EXPECT_GT(PlayerMetaUtils::GetInventoryQuantity("item_cur_pvp"), tokens);
  player.Click("ui_pvp_lobby/LadderButton");
  player.Click("ui_pvp_ladder/BtnLastWeekTemplate");
  SendClientEvent(EventId::ArenaDataRefreshed);
  player.Look("last week", 1);
  EXPECT_TRUE(player.Sees("ui_pvp_ladder/It is over"));
  EXPECT_EQ(player.Count("ui_pvp_ladder/ListPreviousListBox/ui_template_pvp_ladder_listItem"), 1);
  player.Press(KeyCode::ESCAPE);

  // Two more seasons end, and nobody closes the results of the first.
  player.Expect("DESYNC");
  for (const int32_t rank : {7, 8}) {
    auto results = std::make_shared<TarvoShared::ArenaEventResults>();
    results->FinalRank = rank;
    results->RankRewards.emplace().push_back(
        std::make_shared<TarvoShared::Loot>(TarvoShared::Loot{"item_cur_pvp", rank}));
    PlayerMetaUtils::GetPlayer()->Arena->PreviousEventResults = std::move(results);
    GameService::Get().ArenaDataManager->HasSeenArenaRewards = false;
    SendClientEvent(EventId::ArenaDataRefreshed);
    EXPECT_EQ(player.Read("ui_arena_rewards/RankLabel"), std::to_string(rank));
  }
  player.WaitForBackend();
}

TEST(ArenaLobby, ShowsHeroesAsRestedWithoutBeingReopened) {
  ScriptedPlayer player({.TakesPictures = false});
  player.WaitForStart();
  TarvoShared::BattleResult defeat;
  defeat.MissionUid = "mission_bell_1";
  const auto tire_rook = [&] {
    ASSERT_TRUE(PlayerMetaUtils::SelectCharacters({"charRook"}, /*entering_pvp=*/false));
    ASSERT_TRUE(PlayerMetaUtils::EndMission("mission_bell_1", defeat));
  };
  constexpr double kHour = 3600;
  tire_rook();
  player.Click("ui_main_menu/collection");
  player.WaitToSee("ui_character_collection/tired");
  player.Step(4 * kHour);
  player.WaitUntilGone("ui_character_collection/tired");
  player.Click("ui_dialog_nav_top/HomeButton");

  tire_rook();
  player.Click("ui_main_menu/arena");
  ChooseTeam(player);
  player.WaitToSee("ui_pvp_lobby/BtnHealTemplate");
  player.Step(12 * kHour);
  player.WaitUntilGone("ui_pvp_lobby/BtnHealTemplate");
  EXPECT_FALSE(player.Sees("ui_pvp_lobby/tired"));
}

TEST(ArenaLobby, ATutorialCanShowAndHideTheHudInTheLobby) {
  ScriptedPlayer player;
  player.WaitForStart();
  player.Click("ui_main_menu/arena");
  player.WaitToSee("ui_pvp_lobby");
  int ends = 0;
  const Ref<PvPHudTutorialScreen> hud = CreateScreen<PvPHudTutorialScreen>(
      std::vector<std::string>{"charTansy", "charRook", "charVesper"}, [&] { ends++; });
  hud->Open();
  player.WaitToSee("ui_hud/ScoreElement");
  player.Look("hud", 1);
  EXPECT_EQ(player.Read("ui_hud/CharacterLeftLabel"), "Tansy");
  EXPECT_EQ(player.Read("ui_hud/HealthNamesPlayer2Element"), "Osric");
  hud->Close(/*destroy=*/false);
  player.WaitUntilGone("ui_hud/ScoreElement");
  EXPECT_EQ(ends, 0);
  hud->Open();
  player.WaitToSee("ui_hud/ScoreElement");
  hud->Close(/*destroy=*/true);
  EXPECT_EQ(ends, 1);
  player.Reach("ui_pvp_lobby/BtnChangeTeamTemplate");
}

TEST(ArenaLobby, HeroesCanBeDraggedIntoTheTeamAndWithinIt) {
  ScriptedPlayer player;
  player.WaitForStart();
  player.Click("ui_main_menu/FeaturedButton");
  const auto drag_card = [&](const std::string& hero, Vector2 onto, std::string_view picture = {}) {
    const Vector2 from = player.Reach("ui_pvp_lobby/CharSelectListBox/" + hero);
    player.PressMouse(from);
    player.Pass(0.4);
    for (int i = 1; i <= 10; i++) player.MoveMouse(from + (onto - from) * (0.1F * i));
    if (!picture.empty()) player.Look(picture);
    player.ReleaseMouse();
    player.Pass(0.5);
  };
  // A slow click also chooses a hero.
  player.Hold("ui_pvp_lobby/CharSelectListBox/charMarrow", 0.4);
  player.Click("ui_pvp_lobby/Team1Template/BtnRemoveTemplate");

  const Vector2 third = player.Reach("ui_pvp_lobby/Team3Template/BtnSlotButton");
  // A card can't be picked up once another finger has pressed something else.
  player.PressMouse(player.Reach("ui_pvp_lobby/CharSelectListBox/charRook"));
  EventSystem::GetCurrent()->SetSelectedObject(nullptr);
  player.Pass(0.4);
  player.MoveMouse(third);
  player.ReleaseMouse();
  EXPECT_TRUE(player.Sees("ui_pvp_lobby/Team3Template/BtnSlotButton"));
  drag_card("charRook", third, "dragged");
  EXPECT_FALSE(player.Sees("ui_pvp_lobby/Team3Template/BtnSlotButton"));
  drag_card("charEmber", third);
  player.Look("replaced");
  // A card that is dropped elsewhere returns to its place.
  drag_card("charMarrow", {400, 200});
  EXPECT_TRUE(player.Sees("ui_pvp_lobby/Team1Template/BtnSlotButton"));

  player.DragBetween(third, third - Vector2{240, 0});
  EXPECT_TRUE(player.Sees("ui_pvp_lobby/Team3Template/BtnSlotButton"));
  EXPECT_FALSE(player.Sees("ui_pvp_lobby/Team2Template/BtnSlotButton"));
  player.Click("ui_pvp_lobby/Team2Template/BtnRemoveTemplate");
  player.WaitToSee("ui_pvp_lobby/Team2Template/BtnSlotButton");
}

}  // namespace
}  // namespace Vantor
