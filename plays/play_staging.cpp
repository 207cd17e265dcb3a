// What a battle shows beside its outcome: shots in the air, a cinematic, a flight of the camera.

#include <gtest/gtest.h>

#include "battle/entity_utils.h"
#include "battle/match/battle_settings.h"
#include "camera_input/camera_manager.h"
#include "camera_input/input_manager.h"
#include "combat/projectiles/projectile_entity.h"
#include "entities/characters/model_locator_component.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "presentation/cinematic.h"
#include "presentation/projectiles/projectile_view_component.h"
#include "testing/play/mission_pilot.h"
#include "testing/play/scripted_player.h"

namespace Vantor {
namespace {

/// With an account that may enter every mission.
struct Veteran : ScriptedPlayer {
  Veteran() {
    GetServices().Grow({.CharacterLevel = 20, .HasAllMissions = true});
    WaitForStart();
  }
};

TEST(Staging, ShotsLeaveTheMuzzleAndEndAtTheirVictim) {
  ScriptedPlayer player;
  player.WaitForStart();
  MissionPilot pilot(player);
  pilot.Start("mission_bell_1");
  pilot.WaitUntilFighting();

  EntityHandle shot;
  EntityHandle victim;
  Vector3 muzzle;
  EventObservers events;
  events.OnClient(EventId::ProjectileCreated, [&](const ProjectileCreateInfo& info) {
    const Entity* hero = GameService::GetView().LocalPlayerCharacter.Get();
    if (shot || info.Shot.Source != hero || !info.Shot.Target) return;
    shot = &info.Projectile.GetEntity();
    victim = info.Shot.Target;
    muzzle = EntityUtils::GetEntityLocators(*hero)->Get("muzzle")->GetPosition();
  });
  player.WaitFor("a shot of the hero", [&] { return shot.Get() != nullptr; });
  const Ref<SceneObject> body = EntityUtils::GetEntitySceneObject(*shot.Get());
  EXPECT_TRUE(body->IsActive());
  EXPECT_LT(Length(body->GetPosition() - muzzle), 0.5F);
  player.Pass(0.1);
  player.Look("shot");

  player.WaitFor(
      "its end",
      [&] {
        return shot.Find<ProjectileViewComponent>()->GetState() ==
               ProjectileViewComponent::ProjectileState::PostFX;
      },
      2);
  EXPECT_FALSE(body->IsActive());
  const Vector3 feet = EntityUtils::GetEntitySceneObject(*victim.Get())->GetPosition();
  EXPECT_LT(Length(body->GetPosition() - feet), 2.5F);
  player.Pass(0.07);
  player.Look("hit");
}

TEST(Staging, TheAuditorsEntranceEndsByItselfIsSkippedOrIsLeftWithItsBattle) {
  enum class Ending { ByItself, Skipped, Reload };
  Veteran player;
  for (const Ending ending : {Ending::ByItself, Ending::Skipped, Ending::Reload}) {
    SCOPED_TRACE(static_cast<int>(ending));
    const auto is_playing = [] {
      return !GameService::Get().BattleSettings->ActiveCinematics.empty();
    };
    std::optional<MissionPilot> pilot(player);
    pilot->Start("mission_bell_3");
    pilot->WaitUntilFighting();
    player.WaitFor("the cinematic", is_playing, MissionPilot::LONGEST_MISSION);
    EXPECT_FALSE(Service::GetUserInput().IsEnabled());
    player.Pass(1.5);

    if (ending == Ending::Reload) {
      pilot.reset();
      SendClientEvent(EventId::AlertReloadButtonClicked);
      player.WaitForStart();
      player.WaitFor("input", [] { return Service::GetUserInput().IsEnabled(); });
      continue;
    }
    if (ending == Ending::Skipped) {
      player.Look("cinematic");
      player.Click("Skip");
    }
    player.WaitFor(
        "its end", [&] { return !is_playing(); }, ending == Ending::Skipped ? 0.7 : 3);
    EXPECT_TRUE(Service::GetUserInput().IsEnabled());
    player.Pass(1.5);
    player.Look("auditor");
    pilot->WaitUntilHome();
  }
}

TEST(Staging, TheCameraComesBackFromItsTour) {
  Veteran player;
  MissionPilot pilot(player);
  const MainCamera& camera = GameService::Get().CameraManager->MainWorldCamera;
  pilot.Start("mission_demand_3");
  player.WaitFor("the tour", [&] { return !camera.HasControl() && camera.GetPosition().Y > 6; });
  player.Look("tour");
  pilot.WaitUntilFighting();
  EXPECT_TRUE(camera.HasControl());
}

}  // namespace
}  // namespace Vantor
