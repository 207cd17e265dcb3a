/*
 * Fills an alliance chat with 200 messages and drags through it in both directions, checking that
 * far fewer rows exist than messages. The steps build on each other: the scroll position reached
 * for one message is the start for the next.
 */
#include <gtest/gtest.h>

#include "game/game_service.h"
#include "player_meta/alliance/alliance_manager.h"
#include "player_meta/alliance/alliance_msg_controller.h"
#include "testing/play/scripted_player.h"

namespace Vantor {
namespace {

/// The list only has items for the visible messages and those around them.
TEST(AllianceChat, ALongChatScrollsToItsBeginningAndBack) {
  ScriptedPlayer player({.Settings = {"IsTutorialDisabled=true"}});
  player.GetServices().Grow(
      {.Level = 10, .IsRich = true, .Tutorials = {{"Script_tutorial_fue_arena2"}}});
  player.WaitForStart();
  AllianceManager& manager = *GameService::Get().AllianceManager;
  manager.CreateAlliance({.Name = "Gulls", .Description = "", .Icon = "FlagOar"});
  player.WaitFor("the alliance", [&] { return manager.IsInAlliance(); });
  player.Click("ui_main_menu/alliance");
  player.WaitToSee("ui_alliance/Gulls");
  // Adding 1000 gives labels from "No. 1001" to "No. 1200", all equally long, so none is the
  // beginning of another.
  for (int i = 1; i <= 200; i++) {
    manager.GetAllianceMsgController().SendChatMsg("No. " + std::to_string(1000 + i));
  }
  player.WaitToSee("ui_alliance/No. 1200");
  EXPECT_LT(player.Count("ui_template_alliance_chat"), 100);
  // Stops once the text is seen or after 300 drags, so a message that never appears fails the test
  // instead of hanging it. A negative `way` leads to older messages, a positive one to newer ones.
  const auto scroll_to = [&](const std::string& text, float way) {
    for (int i = 0; i < 300 && !player.Sees(text); i++) {
      player.Drag("ui_alliance/VlgChatListListBox", Vector2(0, way));
    }
    EXPECT_TRUE(player.Sees(text)) << text;
  };
  scroll_to("ui_alliance/No. 1100", -200);
  // New messages don't scroll the list while older ones are read.
  manager.GetAllianceMsgController().SendChatMsg("Dinner!");
  player.Pass(1);
  EXPECT_TRUE(player.Sees("ui_alliance/No. 1100"));
  player.Look("read");
  scroll_to("ui_alliance/No. 1001", -200);
  scroll_to("ui_alliance/Dinner!", 200);
}

}  // namespace
}  // namespace Vantor
