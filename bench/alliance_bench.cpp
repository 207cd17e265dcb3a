/*
 * Times a frame of the alliance chat under load: Talk leads a scripted player from the start of
 * the game into a new alliance and its screen, fills the chat, and only then enters the timed
 * loop, so the way there doesn't count.
 */
#include "compare.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "player_meta/alliance/alliance_manager.h"
#include "player_meta/alliance/alliance_msg_controller.h"
#include "testing/play/scripted_player.h"

namespace Vantor {
namespace {

/// Sends a message and steps a frame of the alliance's screen, after a long evening of chat.
void Talk(benchmark::State& state) {
  ScriptedPlayer player({.TakesPictures = false});
  player.GetServices().Grow(
      {.Level = 10, .IsRich = true, .Tutorials = {{"Script_tutorial_fue_arena2"}}});
  player.WaitForStart();
  AllianceManager& manager = *GameService::Get().AllianceManager;
  manager.CreateAlliance({.Name = "Gulls", .Description = "", .Icon = "FlagOar"});
  // Membership is polled rather than assumed, so that the button event below isn't sent before the
  // manager reports the new alliance.
  player.WaitFor("the alliance", [&] { return manager.IsInAlliance(); });
  player.Pass(2);
  SendClientEvent(EventId::AllianceButtonClicked);
  player.WaitToSee("ui_alliance/Gulls");
  AllianceMsgController& messages = manager.GetAllianceMsgController();
  for (int i = 0; i < 1000; i++) messages.SendChatMsg("Who has brought the biscuits this time?");
  player.Pass(2);
  for ([[maybe_unused]] const auto _ : state) {
    messages.SendChatMsg("Not me.");
    player.Step();
  }
}

}  // namespace
}  // namespace Vantor

namespace Pellix {

void RegisterAllianceBenchmarks() {
  Limit("a frame of a chat with 1,000 messages and a new one", 4000, Vantor::Talk);
}

}  // namespace Pellix
