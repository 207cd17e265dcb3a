// A new player's first hour, as the tutorial leads him through it.

#include <gtest/gtest.h>

#include <algorithm>

#include "assets/asset_manager.h"
#include "assets/content_loading_utils.h"
#include "battle/flow/battle_manager.h"
#include "combat/health/health_sim_component.h"
#include "core/collections/tuples.h"
#include "entities/characters/character_component.h"
#include "entities/movement/location.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "match/battle_context.h"
#include "platform/audio/voices.h"
#include "platform/input/key_code.h"
#include "platform/system/clock.h"
#include "player_meta/home_link.h"
#include "player_meta/player_meta_utils.h"
#include "player_meta/shop_tabs.h"
#include "player_model/game_status.h"
#include "player_model/model/character_data.h"
#include "player_model/tutorial_ids.h"
#include "screens/hub/main_menu_screen.h"
#include "screens/tutorial/tutorial_manager.h"
#include "teams/player_manager_component.h"
#include "testing/bad_line.h"
#include "testing/play/hands.h"
#include "testing/play/mission_pilot.h"
#include "testing/play/scripted_player.h"

namespace Vantor {
namespace {

PlayOptions WithTutorial(PlayOptions options) {
  options.Settings.emplace_back("IsTutorialDisabled=false");
  options.IsGreeted = true;
  return options;
}

/// Follows the tutorial's instructions, with mouse and keys.
class NewPlayer : public ScriptedPlayer {
 public:
  explicit NewPlayer(PlayOptions options = {}) : ScriptedPlayer(WithTutorial(std::move(options))) {}

  bool Hears(const std::string& words) {
    const char* kWords = "ui_fue_text_dialog/BodyLabel";
    return Sees(kWords) && Read(kWords).find(words) != std::string::npos;
  }
  void WaitToHear(const std::string& words) {
    const auto wait = [&] {
      WaitFor(Format("somebody to say \"{0}\"", words), [&] { return Hears(words); });
    };
    wait();
    Look(words, 0.6);
    if (!IsCurious || !Sees("ui_main_menu/tasks")) return;
    Click("ui_main_menu/tasks");
    WaitUntilGone("ui_fue_text_dialog");
    EXPECT_FALSE(Sees("ui_pulse"));
    Click("ui_dialog_nav_top/HomeButton");
    wait();
  }

  /// If true, the player opens another screen before he follows an instruction at the hub.
  bool IsCurious = false;

  // The steps of the tutorial, in order

  /// Swaps to Ember and back. The tutorial must not ask other heroes to do what only Rook can.
  void SwapThereAndBack(const std::string& words) {
    // Swaps have a cooldown.
    const auto swap_until = [&](const char* what, const std::function<bool()>& condition) {
      WaitFor(what, [&] {
        Press('1');
        Pass(1);
        return condition();
      });
    };
    swap_until("Ember not to be asked", [this] { return !Sees("ui_fue_text_dialog"); });
    swap_until("Rook to be back", [&] { return Hears(words); });
  }

  void FightUntilToldToLeap(Hands& hands) {
    hands.TakeUpArms();
    const auto fight_until_told = [&](const std::string& words) {
      hands.FightUntil(words, [&] { return Hears(words); });
      hands.HoldTrigger(false);
      WaitToHear(words);
    };
    WaitToHear("left mouse button");
    EXPECT_FALSE(Voices::GetAll().empty()) << "There is no music before the main sounds are there";
    fight_until_told("SPACE");
    // If the player loses sight of the clerk, the tutorial asks him to aim again.
    constexpr Vector2 kAtTheSky = {420, 700};
    MoveMouse(kAtTheSky);
    WaitToHear("left mouse button");
    fight_until_told("SPACE");
    fight_until_told("next crate");
    Press(Sees("ui_hud/DashRightButton") ? 'd' : 'a');
    fight_until_told("cools");
    Press('s');
    Pass(1);
    fight_until_told("lock gate");
    SwapThereAndBack("lock gate");
    Press('e');
    fight_until_told("jump");
    SwapThereAndBack("jump");
  }
  void LeapUntilAskedToSwap(Hands& hands) {
    Press('f');
    hands.FightUntil("Ember to ask", [&] { return Hears("My turn"); });
    hands.HoldTrigger(false);
  }
  void WinTheFirstBattle() {
    Hands hands(*this);
    FightUntilToldToLeap(hands);
    LeapUntilAskedToSwap(hands);
    WaitToHear("My turn");
    Press('1');
    hands.FightToTheEnd();
    GoOnFromResults(MissionPilot::CONTINUE_BUTTON);
    EXPECT_EQ(PlayerMetaUtils::GetCharacterDataIfUnlocked("charMarrow")->Xp, 0) << "he was at home";
    Click("ui_login_rewards/CalButton");
    LookAt("calendar");
    EXPECT_TRUE(Sees("ui_login_reward_calendar")) << "it may be read";
    Click("ui_dialog_nav_top/BackButton");
  }
  void BuyTheFirstCrate() {
    WaitToHear("snores");
    Click("ui_main_menu/store");
    if (IsCurious) {
      Click("ui_shop/Today");
      Pass(2);
      Click("ui_shop/Crates");
    }
    LookAt("shop");
    Click("ui_shop/crate_first0/PrimaryButton");
    LookAt("crate");
    Click("ui_reward_results/Go on");
  }
  void MeetTansy() {
    Reach("ui_character_info/Go on");
    LookAt("Tansy");
    Click("ui_character_info/Go on");
  }
  void RaiseRook() {
    WaitToHear("stronger");
    Click("ui_main_menu/collection");
    LookAt("heroes");
    Click("ui_character_collection/charRook");
    LookAt("Rook");
    Click("ui_character_details/BtnRankUpTemplate");
    Click("ui_character_upgrade/ConfirmIconTemplate");
    LookAt("rank 2");
    Click("ui_celebration_character_rank_up/Go on");
  }
  void FightInTheArena() {
    WaitToHear("fireworks");
    Click("ui_main_menu/arena");
    LookAt("lobby");
    Click("ui_pvp_lobby/BtnChangeTeamTemplate");
    for (const char* hero : {"charRook", "charEmber", "charTansy"}) {
      Click(Format("ui_pvp_lobby/CharSelectListBox/{0}", hero));
    }
    LookAt("team");
    MissionPilot pilot(*this);
    // Further clicks must neither start the search behind the lesson nor close the lesson unread.
    const Vector2 button = Reach("ui_pvp_lobby/BtnPlayTemplate");
    for (int clicks = 0; clicks < 4; clicks++) {
      ClickAt(button);
      Step();
    }
    WaitToHear("1 point");
    EXPECT_FALSE(Sees("ui_matchmaking"));
    WaitFor("the match", [this] {
      constexpr Vector2 kSomewhere = {500, 300};
      if (Hears("1 point")) {
        LookAt("hud");
        EXPECT_EQ(Read("ui_hud/CharacterLeftLabel"), "Rook") << "it shows the player's own team";
        Press(KeyCode::ESCAPE);
        WaitToSee("Leaving already?");
        Click("ui_generic_alert/No");
        WaitUntilGone("ui_generic_alert");
        EXPECT_TRUE(Hears("1 point")) << "nobody leads back here";
        ClickAt(kSomewhere);
        WaitUntilGone("ui_fue_text_dialog");
      }
      return Sees("Found somebody!");
    });
    WaitUntilGone("ui_matchmaking");
    pilot.WaitUntilDecided();
    GoOnFromResults(MissionPilot::ARENA_CONTINUE_BUTTON);
  }
  void TakeWhatTheSeaBrings() {
    WaitToHear("washes ashore");
    Click("ui_main_menu/DAILY_CRATE");
    Click("ui_reward_results/Go on");
  }
  void ChooseAName() {
    Click("ui_profile/NameInputInputField");
    Type("Harbourmouse");
    LookAt("name");
    Click("ui_profile/BtnSaveTemplate");
    WaitToSee("Vexmoor is yours. Mind the geese.");
    LookAt("known");
    Click("ui_dialog/Go on");
  }
  void GoOnWithTheStory() {
    WaitToHear("the bell");
    Click("ui_main_menu/campaign");
    WaitToSee("ui_campaign");
    Pass(1);
    EXPECT_FALSE(Sees("ui_fue_text_dialog") || Sees("ui_pulse")) << "that was the last word";
  }

 private:
  void LookAt(std::string_view station) { Look(station, 2); }
  void GoOnFromResults(const char* button) {
    WaitToSee(button, 60);
    LookAt("results");
    Click(button);
  }
};

constexpr void (NewPlayer::*kStepsAtHome[])() = {&NewPlayer::BuyTheFirstCrate,
                                                 &NewPlayer::MeetTansy,
                                                 &NewPlayer::RaiseRook,
                                                 &NewPlayer::FightInTheArena,
                                                 &NewPlayer::TakeWhatTheSeaBrings,
                                                 &NewPlayer::ChooseAName,
                                                 &NewPlayer::GoOnWithTheStory};

void ExpectToKnowTheGame() {
  EXPECT_TRUE(PlayerMetaUtils::HasCompletedFullTutorial());
  EXPECT_GT(PlayerMetaUtils::GetMissionStars("mission_bell_1"), 0);
  EXPECT_EQ(PlayerMetaUtils::GetCharacterDataIfUnlocked("charRook")->Rank, 2);
  EXPECT_TRUE(PlayerMetaUtils::GetCharacterDataIfUnlocked("charTansy"));
  EXPECT_EQ(PlayerMetaUtils::GetName(), "Harbourmouse");
  EXPECT_FALSE(GameService::Get().TutorialManager->IsCriticalFailure());
}

TEST(FirstHour, LeadsANewPlayerFromTheFirstBattleThroughTheArena) {
  NewPlayer player;
  player.WaitForStart();
  player.WinTheFirstBattle();
  for (const auto step : kStepsAtHome) (player.*step)();
  ExpectToKnowTheGame();
  // A small part of the hour, since a person also needs time to read and to think.
  EXPECT_LT(Clock::GetRealTime(), 10 * 60);
}

TEST(FirstHour, TheFirstLessonAppearsEvenOnASlowConnection) {
  const BadLine line(/*seconds=*/3, /*lost_share=*/0);
  NewPlayer player({.TakesPictures = false});
  player.Pass(15);
  player.WaitForStart();
  player.Click("ui_mission_intro/PrimaryButton");
  player.WaitToHear("left mouse button");
}

TEST(FirstHour, ContinuesWhereThePlayerHasQuit) {
  NewPlayer player({.TakesPictures = false});
  player.IsCurious = true;
  player.WaitForStart();
  Hands(player).TakeUpArms();
  player.WaitToHear("left mouse button");
  player.Restart();
  {
    // The mission must also count if the player quits at the results.
    MissionPilot pilot(player);
    pilot.WaitUntilDecided();
    player.WaitToSee(MissionPilot::CONTINUE_BUTTON);
    player.WaitForBackend();
  }
  for (const auto step : kStepsAtHome) {
    player.Restart();
    (player.*step)();
    player.WaitForBackend();
  }
  ExpectToKnowTheGame();
}

TEST(FirstHour, ContinuesAfterADefeat) {
  NewPlayer player;
  player.WaitForStart();
  Hands(player).TakeUpArms();
  player.WaitToHear("left mouse button");
  for (const EntityHandle& hero : PlayerManagerComponent::GetLocal()->TagTeamInfo.Characters) {
    hero.Find<HealthSimComponent>()->SetPercentHealth(0.02F);
  }
  // The hero leaves his cover to shoot.
  for (int shots = 0; shots < 300 && !BattleManager::HasMissionEnded(); shots++) {
    player.Press(' ');
    player.Pass(1);
  }
  player.ReleaseMouse();
  player.WaitToSee(MissionPilot::CONTINUE_BUTTON);
  player.Look("defeat", 3);
  EXPECT_FALSE(player.Sees("ui_fue_text_dialog")) << "the lessons are over";
  player.Click(MissionPilot::CONTINUE_BUTTON);
  player.Click("ui_login_rewards/Done");
  player.WaitToSee("ui_fue_device_hold");
  player.Look("controls", 1);
  player.Click("ui_fue_device_hold/Go on");
  player.BuyTheFirstCrate();
}

TEST(FirstHour, SkipsTheSwapLessonOnceAHeroHasFallen) {
  for (const bool is_early : {true, false}) {
    SCOPED_TRACE(is_early);
    NewPlayer player({.TakesPictures = false});
    player.WaitForStart();
    Hands hands(player);
    player.FightUntilToldToLeap(hands);
    const TagTeamInfo& team = PlayerManagerComponent::GetLocal()->TagTeamInfo;
    const auto lose_hero = [&] {
      const int other = 1 - team.ActiveIndex;
      team.GetActiveCharacter()->Get<HealthSimComponent>()->SetPercentHealth(0);
      player.WaitFor("the other to take over", [&] { return team.ActiveIndex == other; });
    };
    if (is_early) {
      player.WaitFor("Ember", [&] {
        player.Press('1');
        return team.ActiveIndex == 1;
      });
      lose_hero();
      player.WaitToHear("jump");
      player.Press('f');
      hands.FightUntil("the end",
                       [&] { return player.Hears("My turn") || BattleManager::HasMissionEnded(); });
    } else {
      player.LeapUntilAskedToSwap(hands);
      lose_hero();
      player.WaitUntilGone("ui_fue_text_dialog");
    }
    EXPECT_FALSE(player.Hears("My turn"));
  }
}

TEST(FirstHour, ALeapOrAKillEndsTheLessonAboutLeapingButItsKeyAloneDoesNot) {
  for (const bool is_leaping : {true, false}) {
    SCOPED_TRACE(is_leaping);
    NewPlayer player({.TakesPictures = false});
    player.WaitForStart();
    Hands hands(player);
    player.FightUntilToldToLeap(hands);
    const auto& clerks = GameService::GetSim().BattleContext->GetNonPlayerCharacters();
    const auto place_clerks = [&](float distance) {
      const Vector3 hero = GameService::GetView()
                               .LocalPlayerCharacter.Get()
                               ->Get<LocationSimComponent>()
                               ->GetGroundPosition();
      for (const EntityHandle& clerk : clerks) {
        auto& location = *clerk.Find<LocationSimComponent>();
        location.MoveTo(hero + Normalized(location.GetGroundPosition() - hero) * distance);
      }
    };
    place_clerks(20);
    player.Press('f');
    player.Pass(1.5);
    EXPECT_TRUE(player.Hears("jump")) << "they are too far away";
    if (is_leaping) {
      player.WaitFor("a leap to end the lesson", [&] {
        place_clerks(10);
        hands.Aim();
        player.Press('f');
        return !player.Hears("jump");
      });
    } else {
      player.WaitFor("a clerk to fall", [&] {
        const auto clerk = std::ranges::find_if(clerks, [](const EntityHandle& any) {
          return any.Find<HealthSimComponent>()->IsAlive();
        });
        if (clerk == clerks.end()) return false;
        clerk->Find<HealthSimComponent>()->SetPercentHealth(0);
        return true;
      });
      player.WaitToHear("My turn");
    }
  }
}

TEST(FirstHour, AsksForANameHoweverQuickThePlayerIs) {
  const auto begin = std::begin(TutorialIds::ORDERED_TUTORIAL_IDS);
  const auto last = std::ranges::find(TutorialIds::ORDERED_TUTORIAL_IDS,
                                      std::string_view(TutorialIds::INITIAL_FUE_LAST_STEP));
  // The crate is opened before the tutorial asks for a name, or just when it is about to.
  for (const int frames : {15, 18, 21}) {
    SCOPED_TRACE(frames);
    NewPlayer player({.TakesPictures = false});
    player.GetServices().Grow({.Tutorials = {{begin, last}}});
    player.WaitForStart();
    player.Click("ui_login_rewards/Done");
    player.WaitUntilGone("ui_login_rewards");
    for (int i = 0; i < frames; i++) player.Step();
    player.Click("ui_main_menu/DAILY_CRATE");
    player.Click("ui_reward_results/Go on");
    player.ChooseAName();
  }
}

/// A new player at home, before his first match.
struct BeforeTheArena : testing::Test {
  BeforeTheArena() {
    const auto begin = std::begin(TutorialIds::ORDERED_TUTORIAL_IDS);
    const auto arena = std::ranges::find(TutorialIds::ORDERED_TUTORIAL_IDS,
                                         std::string_view(TutorialIds::ARENA_TUTORIAL));
    Player.GetServices().Grow({.Tutorials = {{begin, arena}}});
    Player.WaitForStart();
  }
  void ChooseTeam() {
    Player.Click("ui_login_rewards/Done");
    Player.WaitToHear("fireworks");
    Player.Click("ui_main_menu/arena");
    Player.Click("ui_pvp_lobby/BtnChangeTeamTemplate");
    for (const char* hero : {"charRook", "charEmber", "charMarrow"}) {
      Player.Click(Format("ui_pvp_lobby/CharSelectListBox/{0}", hero));
    }
  }
  NewPlayer Player{{.TakesPictures = false}};
};

TEST_F(BeforeTheArena, TheMatchBeginsEvenIfTheLessonBeforeItCannotBeLoaded) {
  Player.Allow("");
  const std::string file = ContentLoadingUtils::GetScriptPath("Script_tutorial_arena_hud").Name;
  Service::GetAssets().RemoveFromManifest(file);
  Service::GetAssets().AddToManifest(file, "lost", WebAssetType::BundledBinary,
                                     WebAssetLocation::WebServer);
  ChooseTeam();
  Player.Click("ui_pvp_lobby/BtnPlayTemplate");
  Player.WaitToSee("ui_matchmaking");
}

TEST_F(BeforeTheArena, TheLessonAppearsEvenIfTheServerFallsSilentInTheLobby) {
  ChooseTeam();
  const BadLine line(/*seconds=*/1000, /*lost_share=*/0);
  Player.Click("ui_pvp_lobby/BtnPlayTemplate");
  Player.WaitToHear("1 point");
}

TEST(FirstHour, BeginsAgainIfTheFirstBattleCouldNotBeLoaded) {
  NewPlayer player({.TakesPictures = false});
  player.Allow("");
  const std::string level = ContentLoadingUtils::GetScriptPath("script_mission_bell_1").Name;
  player.WaitToSee("ui_dialog_small/OK");
  Service::GetAssets().RemoveFromManifest(level);
  Service::GetAssets().AddToManifest(level, "lost", WebAssetType::BundledBinary,
                                     WebAssetLocation::WebServer);
  player.Click("ui_dialog_small/OK");
  player.WaitToSee("The match could not be loaded. Please try again.");
  player.Click("ui_dialog_small/OK");
  player.Click("ui_login_rewards/Done");
  player.WaitForBackend();
  player.Restart();
  player.WaitToSee("ui_mission_intro");
}

TEST(FirstHour, EndsWithTheSearchForAnAlliance) {
  NewPlayer player;
  TarvoShared::TextList known;
  for (const std::string id : TutorialIds::ORDERED_TUTORIAL_IDS) {
    if (id != TutorialIds::ALLIANCES_TUTORIAL) known.emplace_back(id);
  }
  player.GetServices().Grow({.Level = 3, .Tutorials = known});
  player.WaitForStart();
  player.Click("ui_login_rewards/Done");
  player.WaitToHear("cake");
  player.Click("ui_main_menu/alliance");
  player.WaitToSee("ui_alliance_join");
  player.WaitUntilGone("ui_fue_text_dialog");
  player.WaitForBackend();
  EXPECT_TRUE(PlayerMetaUtils::HasCompletedTutorial(TutorialIds::ALLIANCES_TUTORIAL));
}

TEST(FirstHour, UnlocksAMissionWithOsricAfterTheFirstStory) {
  NewPlayer player;
  player.GetServices().Grow({.Tutorials = {{std::begin(TutorialIds::ORDERED_TUTORIAL_IDS),
                                            std::end(TutorialIds::ORDERED_TUTORIAL_IDS)}}});
  player.WaitForStart();
  player.Click("ui_login_rewards/Done");
  MissionPilot::WinFirstStory();
  {
    const BadLine line(/*seconds=*/3, /*lost_share=*/0);
    player.Click("ui_main_menu/campaign");
    player.Click("ui_campaign/story_bell");
    player.Pass(5);
    EXPECT_FALSE(player.Sees("Tell me")) << "he only speaks among the stories";
  }
  player.WaitForBackend();
  player.Restart();
  player.Click("ui_main_menu/campaign");
  player.WaitToSee("Tell me");
  player.Look("Osric", 1);
  player.Press(KeyCode::ESCAPE);
  player.WaitUntilGone("ui_dialog");
  player.Pass(2);
  EXPECT_TRUE(player.Sees("ui_campaign")) << "he only wanted to look at the stories";
  player.Restart();
  player.Click("ui_main_menu/campaign");
  player.Click("Tell me");
  player.WaitToSee("ui_mission_intro/DescriptionLabel");
  EXPECT_EQ(player.Read("ui_mission_intro/DescriptionLabel").find("They came"), 0U);
  player.Look("story", 1);
  MissionPilot pilot(player);
  pilot.WaitUntilFighting();
  player.Look("memory");
  const auto* hero = GameService::GetView().LocalPlayerCharacter.Find<CharacterComponent>();
  EXPECT_EQ(hero->CharacterUid, "charOsric");
  EXPECT_EQ(hero->Data->Level, 5);
  player.Press(KeyCode::ESCAPE);
  EXPECT_EQ(player.Read("ui_generic_alert").find("rest"), std::string::npos) << "he is only lent";
  player.Click("ui_generic_alert/btn_no");
  pilot.WaitUntilDecided();
  player.WaitToSee(MissionPilot::CONTINUE_BUTTON);
  player.Look("results", 6);
  EXPECT_EQ(player.Read("ui_battle_end_pve/CharNameLabel"), "Osric");
  EXPECT_FALSE(player.Sees("ui_battle_end_pve/LevelLabel"));
  int32_t level = 0;
  EventObservers events;
  events.OnClient(EventId::HomeLinkChosen, [&](const Boxed<ScreenDeepLinkInfo>& link) {
    level = std::get<CampaignUtils::AdventureData>(link.Value.DeepLinkCookie).Adventure.Level;
  });
  pilot.WaitUntilHome();
  EXPECT_EQ(level, 1) << "the next story has been celebrated before";
  EXPECT_GT(PlayerMetaUtils::GetMissionStars("mission_bell_1_canon"), 0);
}

/// A new player at home, who is about to buy his first crate.
struct BeforeTheShop : testing::Test {
  BeforeTheShop() {
    Player.GetServices().Grow({.Tutorials = {{TutorialIds::MISSION_1}}});
    Player.WaitForStart();
    Player.Click("ui_login_rewards/Done");
  }
  NewPlayer Player{{.TakesPictures = false}};
};

TEST_F(BeforeTheShop, APlayerWhoOpensItUnaskedMayStay) {
  Player.Click("ui_main_menu/store");
  Player.Pass(2);
  EXPECT_TRUE(Player.Sees("ui_shop/crate_first0"));
}

TEST_F(BeforeTheShop, ARefusedPurchaseCanBeRepeated) {
  Player.GetServices().FailWithStatus(
      "player.store.purchaseItem", static_cast<int32_t>(TarvoShared::GameStatus::NotEnoughStock));
  Player.Allow("");
  Player.WaitToHear("snores");
  Player.Click("ui_main_menu/store");
  Player.Pass(1);
  Player.Click("ui_shop/crate_first0/PrimaryButton");
  Player.Click("Try again");
  Player.WaitForStart();
  Player.BuyTheFirstCrate();
  Player.MeetTansy();
}

TEST_F(BeforeTheShop, TheFirstCrateWaitsUntilThePlayerBuysIt) {
  Player.WaitToHear("snores");
  Player.Click("ui_main_menu/store");
  Player.Click("ui_shop/Today");
  Player.Pass(1);
  const int32_t pennies = PlayerMetaUtils::GetInventoryQuantity("item_cur_soft");
  Player.Click("ui_template_store_datatapes/PrimaryButton");
  EXPECT_LT(PlayerMetaUtils::GetInventoryQuantity("item_cur_soft"), pennies);
  Player.WaitForBackend();
  Player.Pass(2);
  Player.Click("ui_shop/Crates");
  Player.Pass(1);
  Player.Click("ui_shop/crate_first0/PrimaryButton");
  Player.Click("ui_reward_results/Go on");
  Player.MeetTansy();
}

TEST_F(BeforeTheShop, TansyJoinsAsSoonAsThePlayerIsHomeEvenOnASlowConnection) {
  Player.WaitToHear("snores");
  const BadLine line(/*seconds=*/3, /*lost_share=*/0);
  Player.BuyTheFirstCrate();
  Player.WaitToSee("ui_main_menu/campaign");
  Player.Pass(2);
  EXPECT_TRUE(PlayerMetaUtils::GetCharacterDataIfUnlocked("charTansy"));
  Player.MeetTansy();
}

TEST_F(BeforeTheShop, OtherCratesAreSoldOnceTheFirstIsBought) {
  const std::string shelf(GetStoreUid(ShopTabType::Chests));
  const auto crate = PlayerMetaUtils::GetStoreItems(shelf).at(0);
  ASSERT_TRUE(PlayerMetaUtils::StorePurchaseItem(shelf, crate->ItemUid, crate->Quantity, 0, false));
  // The crate's tutorial isn't complete, as if the game had been closed after the purchase.
  EXPECT_NE(GetStoreUid(ShopTabType::Chests), shelf);
}

TEST_F(BeforeTheShop, ATutorialStepWithoutItsButtonIsSkippedButItsRewardIsGranted) {
  Player.Expect("No element found by the name MainNavButton");
  Player.Expect("UI Element must not be null");
  const auto hub = Service::GetScreenManager().GetScreen<MainMenuScreen>();
  hub->GetMappedElements()->GetSubScreen("store")->RemoveScriptableElement("MainNavButton");
  Player.Click("ui_dialog_small/OK");
  Player.WaitForStart();
  EXPECT_TRUE(PlayerMetaUtils::GetCharacterDataIfUnlocked("charTansy"));
  Player.RaiseRook();
  Player.WaitToHear("fireworks");
}

TEST(FirstHour, IsSkippedIfItsScriptCannotBeLoaded) {
  NewPlayer player({.TakesPictures = false, .DamagedFiles = "script_tutorial_master"});
  player.Expect("No script Script_tutorial_master_outofbattle leads on");
  player.Allow("script_tutorial_master");
  player.WaitForStart();
  player.Click("ui_login_rewards/Done");
  player.Reach("ui_main_menu/campaign");
}

}  // namespace
}  // namespace Vantor
