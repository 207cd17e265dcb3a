#include "entities/movement/movement_systems.h"

#include "battle/character_utils.h"
#include "combat/health/health_sim_component.h"
#include "core/host/service.h"
#include "core/logging/debug.h"
#include "entities/asset_components.h"
#include "entities/characters/character_component.h"
#include "entities/movement/location.h"
#include "entities/movement/movement_sim_component.h"
#include "entities/movement/movement_view_component.h"

namespace Vantor {
namespace {

void ReportMissing(const char* part, const Entity& entity) {
  Debug::LogErrorFormat(
      "[MovementViewSystem] {0} is invalid. This entity ({1}) should be removed from the system.",
      part, entity.GetId());
}

}  // namespace

void MovementSimSystem::OnSystemSimTime(uint32_t dt, Entity& entity) {
  auto& movement = *entity.Get<MovementSimComponent>();
  if (CharacterUtils::IsCharacterDead(entity)) {
    if (movement.GetLeg().IsEnroute()) {
      movement.StopMoving(entity.Get<LocationSimComponent>()->GetGroundPosition());
    }
    return;
  }
  if (movement.GetHaltTimer() > 0) {
    movement.SetHaltTimer(movement.GetHaltTimer() - static_cast<float>(dt));
  } else if (movement.IsMoving()) {
    const EntityHandle handle(&entity);
    const Vector3 position = movement.UpdatePosition(dt);
    // Whoever heard of its arrival may have taken it apart.
    auto* location = handle.Find<LocationSimComponent>();
    if (!location || handle.Find<MovementSimComponent>() != &movement) return;
    location->MoveTo(position);
    Service::GetSim().GetEventManager().SendEvent(EventId::CharacterMoved, &entity);
    if (!handle) return;
  }
  CharacterUtils::UpdateCharacterColliders(entity);
}

void MovementViewSystem::OnSystemRegistered() {
  Service::GetClientEventManager().RegisterObserver(this, EventId::MissionEndTimerExpired);
}

void MovementViewSystem::OnSystemUnregistered() {
  Service::GetClientEventManager().UnregisterObserver(this, EventId::MissionEndTimerExpired);
}

EatResponse MovementViewSystem::OnEvent(int, Object*) {
  is_paused_ = true;
  return EatResponse::NotEaten;
}

void MovementViewSystem::OnSystemViewFrameTime(float dt, Entity& entity) {
  if (is_paused_) return;
  auto* movement = entity.Get<MovementViewComponent>();
  if (!movement) {
    const auto* character = entity.Get<CharacterComponent>();
    const auto* health = entity.Get<HealthSimComponent>();
    Debug::LogErrorFormat(
        "[MovementViewSystem] MovementViewComponent is invalid. This entity ({0}) should be "
        "removed from the system. Character Id: ({1}), Health: ({2})",
        entity.GetId(), character ? character->CharacterUid : "unknown",
        health ? std::to_string(health->GetCurrentHealth()) : "unknown");
    return;
  }
  auto* location = entity.Get<LocationViewComponent>();
  if (!location) return ReportMissing("LocationViewComponent", entity);
  if (CharacterUtils::IsCharacterDead(entity)) {
    if (movement->GetLeg().IsEnroute()) movement->StopMoving(location->GetGroundPosition());
    return;
  }
  const auto* sim = entity.Get<MovementSimComponent>();
  if (!sim) return ReportMissing("simMovement", entity);
  movement->Update(*sim, *location, dt);
}

void AutomationMovementViewSystem::OnSystemViewFrameTime(float, Entity& entity) {
  const auto* movement = entity.Get<MovementSimComponent>();
  const auto* asset = entity.Get<PrimaryAssetComponent>();
  if (movement && asset && asset->GetObject()) {
    asset->GetObject()->SetPosition(movement->GetPosition());
  }
}

}  // namespace Vantor
