#include "testing/play/hands.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "battle/flow/battle_manager.h"
#include "camera_input/camera_manager.h"
#include "combat/entity_utils.h"
#include "combat/weapons/target_sim_component.h"
#include "combat/weapons/weapon_sim_component.h"
#include "core/utils/sim_rand.h"
#include "entities/characters/character_component.h"
#include "game/game_service.h"
#include "match/battle_context.h"
#include "platform/rendering/camera.h"
#include "teams/character_utils.h"
#include "testing/play/mission_pilot.h"
#include "testing/play/scripted_player.h"

namespace Vantor {

static Entity& GetHero() { return *GameService::GetView().LocalPlayerCharacter.Get(); }

void Hands::Begin(const std::vector<std::string>& heroes, const char* mission) {
  player_.WaitForStart();
  player_.WaitUntilGone("ui_title");
  Service::GetSim().GetSimRand().SetSeed({7, 11});
  MissionPilot::Start(mission, heroes);
  TakeUpArms();
}

void Hands::TakeUpArms() {
  player_.Reach("ui_mission_intro/PrimaryButton");
  player_.Pass(1);
  player_.Look("briefing");
  player_.Click("ui_mission_intro/PrimaryButton");
  player_.WaitToSee("ui_hud/TriggerButton");
  player_.WaitFor("the hero to stand", [] { return !EntityUtils::IsEntityMoving(GetHero()); });
  player_.PressMouse(mouse_ = GRIP);
}

void Hands::Fight() {
  const Entity* target = GetHero().Get<TargetSimComponent>()->GetTarget();
  Fire(target && target->Get<CharacterComponent>());
  Aim();
}

void Hands::Fire(bool is_wanted) {
  const auto& weapon = *GetHero().Get<WeaponSimComponent>();
  const bool is_charged = weapon.IsChargingUp() && weapon.GetChargePct() >= 1;
  const bool is_firing = weapon.GetInfo().IsAutoFire || weapon.IsChargingUp();
  // A held key is pressed again now and then, since some presses only raise the weapon.
  HoldTrigger(is_wanted && !is_charged && (++frames_ % (is_firing ? 90 : 6) != 0));
}

std::optional<Vector2> Hands::GetWayOnScreen(const Vector3& place) {
  const Camera& camera = *GameService::Get().CameraManager->MainWorldCamera.GetCam();
  const Vector3 seen = camera.WorldToViewportPoint(place);
  if (seen.Z <= 0) return std::nullopt;
  return Vector2{(seen.X - 0.5F) * 16 / 9, seen.Y - 0.5F};
}

void Hands::Aim() {
  std::optional<Vector3> nearest;
  float distance = 1000;
  for (const EntityHandle& enemy : GameService::GetSim().BattleContext->GetNonPlayerCharacters()) {
    if (CharacterUtils::IsCharacterDead(*enemy.Get())) continue;
    const Vector3 chest =
        CharacterUtils::GetEntityTargetPosition(*enemy.Get()) + Vector3{0, 0.2F, 0};
    const std::optional<Vector2> off = GetWayOnScreen(chest);
    if (!off || Length(*off) >= distance) continue;
    distance = Length(*off);
    nearest = chest;
  }
  nearest ? AimAt(*nearest) : player_.MoveMouse(mouse_);
}

void Hands::AimAt(const Vector3& place, Vector2 beside) {
  // Turns only part of the way, since the camera lags behind, and no faster than a person.
  const Camera& camera = *GameService::Get().CameraManager->MainWorldCamera.GetCam();
  const Vector2 way =
      (GetWayOnScreen(place).value_or(Vector2()) + beside) * (camera.GetFieldOfView() * 3);
  mouse_ = mouse_ + way * std::min(1.F, 20 / std::max(Length(way), 1.F));
  if (std::abs(mouse_.X - GRIP.X) > 300 || std::abs(mouse_.Y - GRIP.Y) > 200) {
    player_.ReleaseMouse();
    return player_.PressMouse(mouse_ = GRIP);
  }
  player_.MoveMouse(mouse_);
}

void Hands::HoldTrigger(bool hold) {
  if (std::exchange(is_trigger_held_, hold) == hold) return;
  hold ? player_.HoldKey(' ') : player_.ReleaseKey(' ');
}

void Hands::FightUntil(std::string_view what, const std::function<bool()>& condition) {
  for (int frame = 0; !condition(); frame++) {
    if (frame > 180 * 30 || BattleManager::HasMissionEnded()) {
      player_.Fail(Format("Fought in vain for {0}", what));
    }
    Fight();
  }
}

void Hands::FightToTheEnd() {
  FightUntil("the end", BattleManager::HasMissionEnded);
  HoldTrigger(false);
  player_.ReleaseMouse();
}

}  // namespace Vantor
