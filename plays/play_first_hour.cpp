// A new player's first hour, as the tutorial leads him through it.

#include <gtest/gtest.h>

#include "testing/play/hands.h"
#include "testing/play/mission_pilot.h"
#include "testing/play/scripted_player.h"

namespace Vantor {
namespace {

constexpr const char* kWithTutorial = "IsTutorialDisabled=false";

/// A new player who does what he is told, and nothing else.
struct NewPlayer : ScriptedPlayer {
  NewPlayer() : ScriptedPlayer({.Settings = {kWithTutorial}, .IsGreeted = true}) {}

  bool Hears(std::string_view words) {
    if (!Sees("ui_fue_text_dialog/BodyLabel")) return false;
    return Read("ui_fue_text_dialog/BodyLabel").find(words) != std::string::npos;
  }
  void WaitToHear(std::string_view words) {
    WaitFor(words, [&] { return Hears(words); });
    Pass(0.5);
    Look(words);
  }

  void FightTheFirstBattle() {
    hands_.TakeUpArms();
    WaitToHear("aim");
    hands_.FightUntil("an enemy to aim at", [&] { return Hears("SPACE"); });
    hands_.HoldTrigger(false);
    Pass(0.5);
    Look("fire");
    hands_.FightUntil("the first to fall", [&] { return Hears("crate"); });
    hands_.HoldTrigger(false);
    Pass(0.5);
    Look("move");
    Press(Sees("ui_hud/DashRightButton") ? 'd' : 'a');
    hands_.FightUntil("a lesson", [&] { return Hears("cools"); });
    hands_.HoldTrigger(false);
    Pass(0.5);
    Look("duck");
    Press('s');
    Pass(2);
    hands_.FightUntil("a lesson", [&] { return Hears("gate"); });
    hands_.HoldTrigger(false);
    Pass(0.5);
    Look("ability");
    Press('e');
    hands_.FightUntil("a lesson", [&] { return Hears("My turn"); });
    hands_.HoldTrigger(false);
    Pass(0.5);
    Look("swap");
    Press('1');
    hands_.FightToTheEnd();
    Pass(2);
    Look("end");
    Pass(5);
    Look("results");
  }

  Hands hands_{*this};
};

TEST(FirstHour, Menus) {
  NewPlayer player;
  player.GetServices().Grow({.Tutorials = {{"Script_tutorial_fue_mission_1"}}});
  player.WaitForStart();
  player.WaitToSee("ui_login_rewards");
  player.Click("ui_login_rewards/Done");
  player.WaitToHear("crate");
  player.Click("ui_main_menu/store");
  player.Pass(2);
  player.Look("shop");
  player.Click("crate_first0/PrimaryButton");
  player.Reach("Go on");
  player.Pass(2);
  player.Look("crate");
  player.Click("Go on");
  player.WaitToSee("ui_character_info");
  player.Pass(2);
  player.Look("tansy");
  player.Click("ui_character_info/Go on");

  player.WaitToHear("stronger");
  player.Click("ui_main_menu/collection");
  player.Pass(2);
  player.Look("heroes");
  player.Click("ui_character_collection/charRook");
  player.Pass(2);
  player.Look("rook");
  player.Click("BtnRankUpTemplate");
  player.Pass(2);
  player.Look("rank");
  player.Click("ui_character_upgrade/ConfirmIconTemplate");
  player.WaitToSee("ui_celebration_character_rank_up");
  player.Pass(3);
  player.Look("celebration");
  player.Click("Go on");

  player.WaitToHear("fireworks");
  player.Click("ui_main_menu/arena");
  player.Pass(2);
  player.Look("lobby");
  player.Click("ui_pvp_lobby/BtnChangeTeamTemplate");
  player.Pass(2);
  player.Look("choose");
  for (const char* hero : {"charRook", "charEmber", "charTansy"}) {
    player.Click(std::string("ui_pvp_lobby/CharSelectListBox/") + hero);
  }
  player.Pass(2);
  player.Look("find");
  player.Click("ui_pvp_lobby/BtnPlayTemplate");
  MissionPilot pilot(player);
  player.WaitToSee("Found somebody!", 60);
  player.Look("found");
  player.WaitUntilGone("ui_matchmaking");
  pilot.WaitUntilDecided();
  player.WaitToSee(MissionPilot::ARENA_CONTINUE_BUTTON);
  player.Pass(7);
  pilot.WaitUntilHome(MissionPilot::ARENA_CONTINUE_BUTTON);

  player.WaitToHear("washes");
  player.Click("ui_main_menu/DAILY_CRATE");
  player.Reach("Go on");
  player.Pass(2);
  player.Click("Go on");
  player.Pass(3);
  player.Look("name");
  player.Pass(3);
  player.Look("name");
}

}  // namespace
}  // namespace Vantor
