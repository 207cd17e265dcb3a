// From the start of the game to a mission and back, by clicks.

#include <gtest/gtest.h>

#include "battle/flow/campaign_battle_manager.h"
#include "content/configs/settings.h"
#include "content/content_database.h"
#include "content/lang.h"
#include "content/schema/characters_sheets.h"
#include "content/schema/device_sheets.h"
#include "core/collections/tuples.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "game/payloads/menu_payloads.h"
#include "platform/input/key_code.h"
#include "player_meta/campaign_utils.h"
#include "player_meta/player_meta_utils.h"
#include "screens/base/game_screen.h"
#include "screens/home/home_menus_manager.h"
#include "testing/play/mission_pilot.h"
#include "testing/play/scripted_player.h"
#include "testing/sample_files.h"

namespace Vantor {
namespace {

// Drives the game from the main menu through stories, missions and battles and back again, and
// checks the screens on the way. ScriptedPlayer does the clicking and waiting, while MissionPilot
// waits for a battle to begin and for the way home, or wins missions without playing them. The
// helpers expect a certain screen: OpenFirstStory starts at the main menu, and Choose at the
// details of a mission. Some tests change the account, the content tables or the memory behaviour,
// and others send client events by hand to reach states that clicks alone would not bring about.
void OpenFirstStory(ScriptedPlayer& player) {
  player.Click("ui_main_menu/campaign");
  player.Click("ui_campaign/story_bell");
}

// Takes the hero's shown name, such as "Rook", and not the uid "charRook", because it becomes the
// last part of the card's path. The list of heroes stays open afterwards.
void Choose(ScriptedPlayer& player, const std::string& hero) {
  player.Click("BtnChooseTemplate");
  // The card is looked for only after the button has gone, when the list has taken its place.
  player.WaitUntilGone("BtnChooseTemplate");
  const Vector2 card = player.Reach("ui_mission_details/CharSelectListBox/" + hero);
  // A double click must also choose the hero.
  player.ClickAt(card);
  player.ClickAt(card);
}

/// Plays a typical day: a mission, the daily crate, a hero's next level, and a task.
void GoRound(ScriptedPlayer& player, const std::string& mission) {
  // Needs the main menu at the start and ends there again, so the caller can go on with
  // OpenFirstStory.
  MissionPilot pilot(player);
  OpenFirstStory(player);
  player.Click(mission);
  Choose(player, "Rook");
  player.Click("Go");
  pilot.WaitUntilFighting();
  pilot.WaitUntilHome();
  player.Click("ui_dialog_nav_top/HomeButton");

  player.Click("ui_main_menu/DAILY_CRATE");
  player.Click("Go on");

  player.Click("ui_main_menu/collection");
  player.Click("ui_character_collection/charRook");
  player.Click("BtnUseCreditsTemplate");
  player.Click("ui_character_upgrade/AddTemplate");
  player.Click("ui_character_upgrade/AddTemplate");
  player.Click("ui_character_upgrade/ConfirmTemplate");
  // The level must have reached the backend before the popup is closed and the round goes on.
  player.WaitForBackend();
  player.Pass(3);
  // The popup may still be open or may have gone by now, so it is closed only if its button is
  // there.
  if (player.Sees("ui_template_popup/CloseButton")) player.Click("ui_template_popup/CloseButton");
  player.Click("ui_dialog_nav_top/HomeButton");

  player.Click("ui_main_menu/tasks");
  // The task asks for an opened crate, so the daily crate has to come earlier in the round.
  player.Click("daily_open_any_crate/PrimaryButton");
  player.WaitUntilGone("daily_open_any_crate");
  player.Click("ui_dialog_nav_top/HomeButton");
}

// Is called before and after the restart, so that a failure tells whether the progress was never
// made or was not kept.
void ExpectAllOfTheRound() {
  EXPECT_GT(PlayerMetaUtils::GetMissionStars("mission_bell_1"), 0);
  EXPECT_EQ(PlayerMetaUtils::GetCharacterDataIfUnlocked("charRook")->Level, 2);
  EXPECT_FALSE(PlayerMetaUtils::DoesPlayerHaveUnclaimedDailyOperations());
}

TEST(Home, TheProgressOfADayIsKeptAfterARestart) {
  // Runs the same day twice, with screens kept in memory and with screens forgotten. Each pass has
  // a player of its own, and the trace names the pass that failed.
  for (const bool can_cache_ui : {true, false}) {
    SCOPED_TRACE(can_cache_ui);
    ScriptedPlayer player({.TakesPictures = false});
    player.WaitForStart();
    player.Reach("ui_main_menu/campaign");
    // The main menu has to be up before the screens are forgotten.
    if (!can_cache_ui) player.ForgetScreens();
    GoRound(player, "mission_bell_1/Mission 1");
    ExpectAllOfTheRound();
    OpenFirstStory(player);
    // The second mission opens only after a win in the first. The restart then happens on its
    // details screen, and the game must still come back at the main menu.
    player.Click("mission_bell_2/Mission 2");
    player.WaitToSee("ui_mission_details");
    player.WaitForBackend();
    player.Restart();
    player.Reach("ui_main_menu/campaign");
    ExpectAllOfTheRound();
  }
}

TEST(Home, ShowsTheCurrentNewsAndTheRival) {
  // The folder, the services and the player depend on each other in this order, so they are
  // declared in it and destroyed in reverse.
  const TemporaryFolder folder;
  TestServices services(folder.GetPath(), {.ShippedFolder = GetSampleContent()});
  services.Grow({.Level = 12, .Tutorials = {{"Script_tutorial_fue_arena2"}}});
  // This player lives only for this one statement. The next one uses the same services, and so
  // meets an account that has already been started once.
  ScriptedPlayer({.TakesPictures = false, .Services = &services}).WaitForStart();
  ScriptedPlayer player({.Services = &services});
  player.WaitForStart();
  player.Reach("ui_main_menu/news_welcome");
  player.Drag("ui_main_menu/news_welcome", Vector2(-250, 0));
  player.WaitUntilGone("ui_main_menu/news_welcome");
  player.Look("second page");
  // Some news expires while the player reads it, and is replaced by other news.
  const Vector2 page = player.Reach("ui_main_menu/news_arena");
  // Both swipes start from the same point, which was taken before the first one moved the page.
  for (int i = 0; i < 2; i++) player.DragBetween(page, page - Vector2(250, 0));
  player.Reach("ui_main_menu/news_regatta");
  EXPECT_TRUE(player.Sees("ui_main_menu/campaign")) << "a swipe is no tap";
  constexpr double kDay = 86'400;
  // Jumps ahead by 13 * 86,400 = 1,123,200 seconds, enough for the news on view to run out.
  player.Step(13 * kDay);
  player.WaitUntilGone("ui_main_menu/news_regatta");
  player.Look("other news", 1);
  player.Click("ui_main_menu/DailyRivalButton");
  player.Look("rival", 1);
  EXPECT_TRUE(player.Sees("ui_pvp_rivals"));
  // The rivals screen is already open when the new opponent arrives. It must show the name at
  // once, as no time passes between the events and the check.
  DailyRivalOpponentInfo next;
  next.Name = "Goose";
  SendClientEvent(EventId::DailyRivalOpponentInfoReceived, next);
  SendClientEvent(EventId::ArenaDataRefreshed);
  EXPECT_TRUE(player.Sees("ui_pvp_rivals/Goose"));
}

TEST(Home, LeadsToAMissionAndThenToTheNext) {
  ScriptedPlayer player;
  player.WaitForStart();
  player.Reach("ui_main_menu/campaign");
  EXPECT_FALSE(player.Sees("ui_dialog_nav_top/BackButton"));
  player.Look("hub", 2);
  player.Click("ui_main_menu/campaign");
  // This story is still locked, so the click must leave the player on the campaign screen.
  player.Click("ui_campaign/story_demand");
  player.Look("stories", 1);
  ASSERT_TRUE(player.Sees("ui_campaign")) << "a locked story does not open";
  player.Click("ui_campaign/story_bell");
  player.Click("mission_bell_2/Mission 2");
  // Two refusals in a row: the second mission waits for the first, and the hard mode waits for
  // three stars in the normal one.
  player.WaitToSee("First win all missions before this one.");
  player.Click("mission_bell_1/Mission 1");
  player.Click("Hard");
  player.WaitToSee("First win this mission with three stars, and any hard one before it.");
  player.Look("details", 5);
  Choose(player, "Ember");
  // Rook is clicked after Ember was chosen. The selection read during the battle holds charRook
  // alone, so the later choice must have replaced the earlier one.
  player.Click("ui_mission_details/charRook/Rook");
  player.WaitToSee("Go");
  player.Look("team", 1);
  player.Click("BtnCloseTemplate");
  player.Look("ready", 1);

  MissionPilot pilot(player);
  player.Click("Go");
  pilot.WaitUntilFighting();
  EXPECT_EQ(pilot.GetBattle().GetMissionUid(), "mission_bell_1");
  EXPECT_EQ(PlayerMetaUtils::GetCharacterSelection(), std::vector<std::string>{"charRook"});
  EXPECT_FALSE(player.Sees("ui_dialog_nav_top"));
  player.Look("battle", 1);
  pilot.WaitUntilHome();
  ASSERT_GT(PlayerMetaUtils::GetMissionStars("mission_bell_1"), 0);
  player.Look("back", 1);
  // The label is compared with the amount after the same formatting, since large numbers are shown
  // with separators.
  EXPECT_EQ(player.Read("ui_dialog_nav_top/item_cur_soft"),
            Service::GetLang().InjectNumericCommas(
                PlayerMetaUtils::GetInventoryQuantity("item_cur_soft")));

  player.Click("BtnChooseTemplate");
  player.Reach("ui_mission_details/BtnCloseTemplate");
  player.Pass(1);
  // Escape must close the list of heroes alone. The pause before the last check would reveal a
  // details screen that closes a little later.
  player.Press(KeyCode::ESCAPE);
  player.WaitUntilGone("ui_mission_details/BtnCloseTemplate");
  player.Pass(1);
  EXPECT_TRUE(player.Sees("ui_mission_details"));
  player.Click("ui_dialog_nav_top/HomeButton");
  OpenFirstStory(player);
  player.Look("stars", 1);
  EXPECT_TRUE(player.Sees("mission_bell_1/normal1"));
  EXPECT_FALSE(player.Sees("mission_bell_2/normal1"));
  player.Click("mission_bell_2/Mission 2");
  // The win has opened the second mission, but Ember is too weak for it, so the way into battle
  // must not be offered.
  Choose(player, "Ember");
  player.WaitToSee("This hero is not strong enough yet.");
  EXPECT_FALSE(player.Sees("Go"));
  player.Look("too weak", 1);
}

TEST(Home, ShowsTheLockOpeningOnlyForANewStory) {
  ScriptedPlayer player;
  player.WaitForStart();
  MissionPilot::WinFirstStory(/*stars=*/1);
  player.Click("ui_main_menu/campaign");
  // Returns to the campaign as if from a mission of the given story. The link is set before the
  // click on the home button, and the end of the wipe is announced by hand. The story must have a
  // value, as it is dereferenced here.
  const auto come_back_to = [&](const std::optional<CampaignUtils::AdventureData>& story) {
    GameService::Get().HomeMenusManager->SetDeepLink(ScreenTypes::Campaign, *story, true);
    player.Click("ui_dialog_nav_top/HomeButton");
    SendClientEvent(EventId::WipeInFinished);
    player.Look("lock", 0.3);
    player.Look("story", 1);
  };
  // mission_bell_3 is the last mission of its story, so the story after it is story_demand, and
  // its lock opens. With the link to the mission itself, the player returns to story_bell, which
  // was open before, and no lock may appear.
  come_back_to(CampaignUtils::CreateAdventureDataForNextStory("mission_bell_3"));
  EXPECT_TRUE(player.Sees("story_demand/opened"));
  come_back_to(CampaignUtils::CreateAdventureDataForMission("mission_bell_3"));
  EXPECT_FALSE(player.Sees("story_bell/opened"));
  player.Click("ui_campaign/story_demand");
  player.WaitToSee("mission_demand_1");
}

TEST(Home, IsRecreatedAfterEachBattleWhenMemoryIsShort) {
  ScriptedPlayer player({.TakesPictures = false});
  player.WaitForStart();
  player.Reach("ui_main_menu/campaign");
  // From here on, screens are not kept, as on a device with little memory.
  player.ForgetScreens();
  int closings = 0;
  EventObservers events;
  // The handler writes to closings by reference, so the counter is declared before the observers
  // and outlives them.
  events.OnClient(EventId::UIScreenClosedTutorial, [&](const Boxed<std::string>& screen) {
    closings += static_cast<int>(screen.Value == "ui_mission_details");
  });

  MissionPilot pilot(player);
  // The second mission shows that menus which were built anew after a battle work as well as the
  // first ones.
  for (const std::string mission : {"mission_bell_1/Mission 1", "mission_bell_2/Mission 2"}) {
    OpenFirstStory(player);
    player.Click(mission);
    Choose(player, "Rook");
    // Set back right before the start of the mission, so that only closings caused by "Go" are
    // counted. The screen must report exactly one, although the menus are unloaded as well.
    closings = 0;
    player.Click("Go");
    pilot.WaitUntilFighting();
    EXPECT_FALSE(GameService::Get().HomeMenusManager->IsLoaded());
    EXPECT_EQ(closings, 1);
    pilot.WaitUntilHome();
    player.Click("ui_dialog_nav_top/HomeButton");
  }
}

TEST(Home, EscapeLeadsBackStepByStep) {
  ScriptedPlayer player({.TakesPictures = false});
  player.WaitForStart();
  OpenFirstStory(player);
  player.Click("mission_bell_1/charTollClerk");
  player.WaitToSee("ui_tooltip");
  // The tooltip has to go away by itself, as nothing is clicked here.
  player.WaitUntilGone("ui_tooltip");
  player.Click("InfoAdventuresTemplate");
  player.WaitToSee("ui_dialog_info_text");
  player.Press(KeyCode::ESCAPE);
  player.WaitUntilGone("ui_dialog_info_text");

  player.Click("mission_bell_1/Mission 1");
  player.WaitToSee("ui_mission_details");
  // Each press must lead exactly one screen up, from the details to the missions, the stories and
  // the main menu. Waiting for the back button first makes sure that the screen is ready for the
  // key.
  for (const char* screen : {"ui_mission_select", "ui_campaign", "ui_main_menu"}) {
    player.Reach("ui_dialog_nav_top/BackButton");
    player.Press(KeyCode::ESCAPE);
    player.WaitToSee(screen);
  }
  EXPECT_FALSE(player.Sees("ui_dialog_nav_top/BackButton"));

  // Until the first tutorials are complete, only a click leads back.
  Settings::GetInstance().IsTutorialDisabled = false;
  player.Click("ui_main_menu/campaign");
  // The back button is there, so if Escape does nothing, it is not for want of a way back.
  player.Reach("ui_dialog_nav_top/BackButton");
  player.Press(KeyCode::ESCAPE);
  player.Pass(1);
  EXPECT_TRUE(player.Sees("ui_campaign"));
}

TEST(Home, EscapeDoesNothingDuringACelebration) {
  ScriptedPlayer player({.TakesPictures = false});
  player.GetServices().Grow({.CharacterLevel = 20, .HasAllMissions = true});
  player.WaitForStart();
  // Presses Escape again and again until the given end is in sight. A failed assertion leaves only
  // this lambda, and the test goes on with its next click.
  const auto press_through = [&](std::string_view end) {
    while (!player.Sees(end)) {
      player.Press(KeyCode::ESCAPE);
      ASSERT_FALSE(player.Sees("btn_no"));
    }
  };
  player.Click("ui_main_menu/DAILY_CRATE");
  press_through("Go on");
  player.Click("Go on");

  OpenFirstStory(player);
  player.Click("mission_bell_1/Mission 1");
  player.Click("BtnNormalTemplate");
  Choose(player, "Rook");
  player.Click("Send them alone");
  press_through(MissionPilot::CONTINUE_BUTTON);
}

TEST(Home, AMissionCanOnlyBeSimulatedOnceADay) {
  ScriptedPlayer player;
  player.GetServices().Grow({.CharacterLevel = 20, .HasAllMissions = true});
  player.WaitForStart();
  ASSERT_TRUE(PlayerMetaUtils::SelectCharacters({"charEmber"}, false));
  // Uses up today's run with Ember, without any clicks. Rook is then refused as well, so the limit
  // belongs to the mission and not to the hero.
  ASSERT_TRUE(PlayerMetaUtils::SimulateMission("mission_bell_1"));
  OpenFirstStory(player);
  player.Click("mission_bell_1/Mission 1");
  player.Click("BtnNormalTemplate");
  Choose(player, "Rook");
  player.Click("Send them alone");
  player.WaitToSee("They go there once a day. Tomorrow again!");
  player.Click("ui_mission_details/CharSelectListBox/charRook");
  player.Click("ui_mission_details/CharSelectListBox/charEmber");
  player.Look("tired", 3);
  const int broth = PlayerMetaUtils::GetInventoryQuantity("item_cur_energy");
  const Vector2 heal = player.Reach("ui_mission_details/BtnHealTemplate");
  player.ClickAt(heal);
  // Two clicks, but only one broth may be spent. The button must be gone at once, as the hero
  // needs no more healing.
  player.ClickAt(heal);
  EXPECT_EQ(PlayerMetaUtils::GetInventoryQuantity("item_cur_energy"), broth - 1);
  EXPECT_FALSE(player.Sees("ui_mission_details/BtnHealTemplate"));
}

TEST(Home, SendsOnlyHeroesWithTheTraitThatAMissionAsksFor) {
  ScriptedPlayer player;
  player.GetServices().Grow({.HasAllCharacters = true, .CharacterLevel = 20});
  player.WaitForStart();
  // The wins come in the order of the missions, because mission_demand_2 is open only after the
  // first story and mission_demand_1.
  MissionPilot::WinFirstStory();
  MissionPilot::Win("mission_demand_1");
  player.Click("ui_main_menu/campaign");
  player.Click("ui_campaign/story_demand");
  player.Click("mission_demand_2/squad_office");
  player.WaitToSee("ui_tooltip/The field office");
  player.Click("mission_demand_2/Mission 2");
  player.Click("BtnNormalTemplate");
  player.WaitToSee("ui_mission_details/Local");
  Choose(player, "Osric");
  player.WaitToSee("This hero lacks a trait that the mission asks for.");
  player.Look("trait");
  // Rook is accepted where Osric was not, and appears in the team once the list is closed.
  player.Click("ui_mission_details/CharSelectListBox/charRook");
  player.Click("ui_mission_details/BtnCloseTemplate");
  player.WaitToSee("ui_mission_details/charRook/Rook");
}

// Changes the table of the running game, so it affects whatever reads the constant afterwards.
void SetConstant(const char* key, const char* value) {
  SetCell(Service::GetContentDatabase(), key, GameConstantsColumnId::Value, std::string(value));
}

TEST(Home, ScreensOpenAndCloseDespiteInvalidGameConstants) {
  ScriptedPlayer player({.TakesPictures = false});
  player.GetServices().Grow({.Level = 20});
  player.WaitForStart();

  // Each constant gets a word in place of a number just before the screen that uses it opens. The
  // return to the main menu then proves that the screen could also close.
  SetConstant("ALLIANCE_CREATE_MINIMUM_LEVEL", "ten");
  player.Click("ui_main_menu/alliance");
  player.WaitToSee("ui_alliance_join");
  player.Click("ui_dialog_nav_top/BackButton");
  player.WaitToSee("ui_main_menu");

  SetConstant("CHEST_OPEN_ANIMATION_SHOW_ITEM_DELAY_MS", "soon");
  player.Click("ui_main_menu/DAILY_CRATE");
  player.Click("Go on");
  player.WaitToSee("ui_main_menu");

  SetConstant("CHARACTER_UNLOCK_VFX_REVEAL_DELAY_MS", "soon");
  // The event alone starts the scene of a joining hero, with no keepsakes spent.
  SendClientEvent(EventId::CharacterUnlocked, Boxed(std::string("charRook")));
  player.Click("ui_character_info/BtnConfirmTemplate");
  player.WaitToSee("ui_main_menu");
}

TEST(Home, ShowsAProfileWhoseLevelIsMissingInTheTable) {
  ScriptedPlayer player({.TakesPictures = false});
  player.WaitForStart();
  // Moves the row of the first level to level 1000, so the new account's level is no longer found.
  // The profile must still open, with an empty experience count.
  SetCell(Service::GetContentDatabase(), "account_01", AccountLevelColumnId::Level, 1000);
  player.Click("ui_main_menu/TopLeftButton");
  player.WaitToSee("ui_profile/LevelLabel");
  EXPECT_EQ(player.Read("ui_profile/XpCountLabel"), "");
}

TEST(Home, StaysOpenIfAnotherScreenCannotBeSetUp) {
  ScriptedPlayer player({.TakesPictures = false});
  player.WaitForStart();
  player.WaitToSee("ui_main_menu");
  GameService::Get()
      .HomeMenusManager->GetScreen<GameScreenBase>(ScreenTypes::Operations)
      ->OnLoaded = [] { throw Exception("A strange table"); };
  // The error is announced before the click that causes it, so that the player does not count it
  // as a failure.
  player.Expect("A strange table");
  player.Click("ui_main_menu/tasks");
  player.Pass(1);
  EXPECT_FALSE(player.Sees("ui_dialog_nav_top/BackButton"));
  // The second try gets as far as a working back button, so one failed setup must not block the
  // menus for good.
  player.Click("ui_main_menu/tasks");
  player.Click("ui_dialog_nav_top/BackButton");
  player.WaitToSee("ui_main_menu");
}

TEST(Home, ShowsNoPictureWhileTheHerosFigureLoads) {
  ScriptedPlayer player({.TakesPictures = false});
  // There is no WaitForStart here, because the moments of loading are what matters. The condition
  // is checked again and again, and each time the picture must be absent, up to and including the
  // moment when the figure appears.
  player.WaitFor("the hero", [&] {
    EXPECT_FALSE(player.Sees("FeaturedElement/FeaturedCharacterImage"));
    return player.Sees("FeaturedElement/FeaturedFigureImage");
  });
}

}  // namespace
}  // namespace Vantor
