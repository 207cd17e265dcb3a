/*
 * Advances moving entities in the simulation and lets their visible models follow. The simulation
 * computes a new position, stores it in the location, announces it and then updates the colliders.
 * The view system reads the simulation's movement component but keeps its own movement and
 * location. Both stop a dead entity where it stands.
 */
#include "combat/motion/movement_systems.h"

#include "combat/health/health_sim_component.h"
#include "combat/limbs/character_body.h"
#include "core/logging/debug.h"
#include "entities/asset_components.h"
#include "entities/characters/character_component.h"
#include "entities/movement/location.h"
#include "entities/movement/movement_sim_component.h"
#include "entities/movement/movement_view_component.h"
#include "entities/presence.h"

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
  if (!entity.Is(&HealthSimComponent::IsAlive)) {
    if (movement.GetLeg().IsEnroute()) {
      movement.StopMoving(entity.Get<LocationSimComponent>()->GetGroundPosition());
    }
    return;
  }
  // The timer counts milliseconds. The step that ends a halt doesn't move the entity yet: with 30
  // left and a step of 50, the timer drops to -20 and the walk begins in the next step.
  if (movement.GetHaltTimer() > 0) {
    movement.SetHaltTimer(movement.GetHaltTimer() - static_cast<float>(dt));
  } else if (movement.IsMoving()) {
    const EntityHandle handle(&entity);
    const Presence presence(movement);
    const Vector3 position = movement.UpdatePosition(dt);
    // The code that handles the event `MovementDestinationReached` may have destroyed the entity.
    auto* location = handle.Find<LocationSimComponent>();
    // The entity may also have survived but lost its movement component, in which case the
    // computed position is outdated.
    if (!location || !presence) return;
    // Must happen before the event, whose observers may read the location.
    location->MoveTo(position);
    SendSimEvent(EventId::CharacterMoved, entity);
    // Observers of `CharacterMoved` may destroy the entity too, and the colliders need it.
    if (!handle) return;
  }
  // Also reached while the entity stands or halts, but not after its death.
  CharacterBody::UpdateCharacterColliders(entity);
}

MovementViewSystem::MovementViewSystem() : ViewSystem(SystemId::MovementView) {
  // Nothing here resets the flag, so the models stay frozen for the lifetime of the system.
  events_.OnClient(EventId::MissionEndTimerExpired, [this] { is_paused_ = true; });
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
  if (!entity.Is(&HealthSimComponent::IsAlive)) {
    if (movement->GetLeg().IsEnroute()) movement->StopMoving(location->GetGroundPosition());
    return;
  }
  // Needed only for living entities, so a dead one without it isn't reported.
  const auto* sim = entity.Get<MovementSimComponent>();
  if (!sim) return ReportMissing("simMovement", entity);
  movement->Update(*sim, *location, dt);
}

void AutomationMovementViewSystem::OnSystemViewFrameTime(float, Entity& entity) {
  const auto* movement = entity.Get<MovementSimComponent>();
  const Ref<SceneObject> model = PrimaryAssetComponent::FindObject(entity);
  // Unlike the systems above, this one doesn't ask whether the entity is alive.
  if (movement && model) model->SetPosition(movement->GetPosition());
}

}  // namespace Vantor
