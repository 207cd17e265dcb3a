#pragma once

#include <string>
#include <utility>

#include "combat/health/health_sim_component.h"
#include "game/game_service.h"
#include "match/battle_context.h"
#include "platform/rendering/drawing.h"
#include "teams/player_manager_component.h"
#include "testing/play/mission_pilot.h"
#include "testing/play/scripted_player.h"

namespace Vantor {

/// The busiest moment of the last mission, with its HUD: both Auditors fire at the hero, who fires
/// back.
class LastFight {
 public:
  explicit LastFight(std::string device_model = PlayOptions().DeviceModel)
      : Player({.DeviceModel = std::move(device_model)}) {
    Player.GetServices().Grow({.CharacterLevel = 30, .HasAllMissions = true});
    Player.WaitForStart();
    Player.WaitUntilGone("ui_title");
    MissionPilot pilot(Player);
    pilot.IsFlying = false;
    pilot.Start("mission_demand_3_hard", {"charEmber", "charRook"});
    Player.WaitFor("all enemies", [] {
      const BattleContext* battle = GameService::GetSim().BattleContext.Get();
      return battle && battle->GetNPCCount() == 2;
    });
    Player.WaitToSee("ui_hud/TriggerButton");
    for (const EntityHandle& hero : PlayerManagerComponent::GetLocal()->TagTeamInfo.Characters) {
      hero.Find<HealthSimComponent>()->SetInvulnerable(true);
    }
    Drawing::SetSkipsFrames(false);
    Player.HoldKey(' ');
    Player.Pass(10);  // Until everything in the fight is loaded.
  }

  void Step(double seconds) {
    // Releases the trigger for a frame at times, as a player does.
    if (frame_ % 120 == 0) Player.ReleaseKey(' ');
    if (frame_ % 120 == 1) Player.HoldKey(' ');
    frame_++;
    Player.Step(seconds);
  }

  ScriptedPlayer Player;

 private:
  int frame_ = 0;
};

}  // namespace Vantor
