// The way into a match of the arena, by clicks.

#include <gtest/gtest.h>

#include "game/game_service.h"
#include "platform/input/key_code.h"
#include "player_meta/player_meta_utils.h"
#include "testing/play/scripted_player.h"

namespace Vantor {
namespace {

const std::vector<std::string> kTeam = {"charRook", "charEmber", "charMarrow"};

void ChooseTeam(ScriptedPlayer& player) {
  player.Click("ui_pvp_lobby/BtnChangeTeamTemplate");
  for (const std::string& hero : kTeam) player.Click("ui_pvp_lobby/CharSelectListBox/" + hero);
}

TEST(ArenaLobby, LeadsToAMatchAgainstABot) {
  ScriptedPlayer player;
  const auto look = [&](std::string_view station) {
    player.Pass(1);
    player.Look(station);
  };
  player.WaitForStart();
  player.Click("ui_main_menu/arena");
  player.WaitToSee("ui_pvp_lobby");
  look("lobby");
  player.Click("ui_pvp_lobby/BtnChangeTeamTemplate");
  look("chooser");
  for (const std::string& hero : kTeam) player.Click("ui_pvp_lobby/CharSelectListBox/" + hero);
  look("team");
  player.Click("ui_pvp_lobby/TabSquadTemplate");
  look("squads");
  player.Click("ui_pvp_lobby/BtnCloseTemplate");
  look("ready");
  player.Click("ui_pvp_lobby/BtnPlayTemplate");
  player.WaitToSee("ui_matchmaking");
  look("search");
  EXPECT_EQ(PlayerMetaUtils::GetCharacterSelection(), kTeam);

  player.Click("ui_matchmaking/BtnCancelTemplate");
  player.WaitToSee("ui_pvp_lobby");
  ChooseTeam(player);
  player.Click("ui_pvp_lobby/BtnPlayTemplate");
  player.WaitToSee("Found somebody!", 60);
  look("found");
  player.WaitUntilGone("ui_matchmaking");
  look("battle");
}

}  // namespace
}  // namespace Vantor
