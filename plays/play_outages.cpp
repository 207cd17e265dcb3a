// The services are away while a battle ends. Its result must reach them once they are back.

#include <gtest/gtest.h>

#include "backend/client/connection/tarvo_client.h"
#include "backend/client/connection/tarvo_context.h"
#include "backend/client/request_queue.h"
#include "battle/states/battle_state.h"
#include "battle/states/state_transitioner.h"
#include "content/configs/constants.h"
#include "content/lang.h"
#include "content/string_id.h"
#include "game/game_service.h"
#include "match/battle_match_info.h"
#include "match/battle_match_manager.h"
#include "match/running_battle.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/model/player_model.h"
#include "testing/play/mission_pilot.h"
#include "testing/play/scripted_player.h"

namespace Vantor {
namespace {

struct Outages : testing::Test {
  Outages() {
    Player.GetServices().Grow({.HasAllCharacters = true});
    Player.WaitForStart();
    // Sounds and pictures, too, come from the services.
    Player.Allow("");
  }

  /// Fights the battle that has begun.
  void FightWithoutServices(const char* continue_button) {
    const std::string notice = Service::GetLang().Get(StringId::OUTAGE_DESC);
    MissionPilot pilot(Player);
    pilot.WaitUntilFighting();
    // Until all that fights has been loaded.
    Player.Pass(8);
    Player.GetServices().Kill();
    Player.WaitFor(
        "the end",
        [&] {
          EXPECT_FALSE(Player.Sees(notice)) << "it would take the fight from him";
          return RunningBattle::HasMissionEnded();
        },
        MissionPilot::LONGEST_MISSION);
    Player.WaitToSee(notice);
    Player.Look("notice", 60);
    Player.GetServices().Restart();
    Player.WaitUntilGone(notice);
    pilot.WaitUntilHome(continue_button);
    Player.WaitForBackend();
    EXPECT_TRUE(Player.GetServices().GetAccount(GameService::Get().TarvoContext->PlayerId) ==
                *PlayerMetaUtils::GetPlayer());
  }

  ScriptedPlayer Player;
};

TEST_F(Outages, AMissionIsBookedAfterwards) {
  MissionPilot::Start("mission_bell_1");
  FightWithoutServices(MissionPilot::CONTINUE_BUTTON);
  EXPECT_GT(PlayerMetaUtils::GetMissionStars("mission_bell_1"), 0);

  // A fight can also begin in an outage, with what has been loaded before.
  const std::string notice = Service::GetLang().Get(StringId::OUTAGE_DESC);
  Player.GetServices().Kill();
  GameService::Get().TarvoClient->GetRequestQueue()->ForceKeepAlive();
  Player.WaitToSee(notice);
  MissionPilot::Start("mission_bell_1");
  MissionPilot(Player).WaitUntilFighting();
  EXPECT_FALSE(Player.Sees(notice));
}

TEST_F(Outages, AMatchAgainstABotIsBookedAfterwards) {
  const auto search = std::make_shared<BattleMatchManager>(Constants::MATCH_PLAYER_COUNT_DEFAULT);
  bool is_found = false;
  search->StartSearch([&] { is_found = true; }, {}, {"charRook", "charEmber", "charMarrow"},
                      "squad_dockhands", "vexpvp1");
  Player.WaitFor("the match", [&] { return is_found; });
  const int32_t rating = PlayerMetaUtils::GetArenaRating();
  GameService::Get().StateTransitioner->TransitionToState(
      std::make_shared<BattleState>(VantorGameMode::ArenaPvP, search->GetMatchInfo(), ""));
  FightWithoutServices(MissionPilot::ARENA_CONTINUE_BUTTON);
  EXPECT_NE(PlayerMetaUtils::GetArenaRating(), rating);
}

}  // namespace
}  // namespace Vantor
