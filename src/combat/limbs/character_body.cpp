/*
 * Keeps the colliders of a character's limbs and its aim assist sphere in agreement, both when the
 * posture changes and when they are switched on or off.
 */
#include "combat/limbs/character_body.h"

#include "combat/health/incapacitated_component.h"
#include "combat/limbs/aim_assist_component.h"
#include "combat/limbs/character_limb_sim_component.h"
#include "core/logging/debug.h"
#include "entities/characters/character_component.h"
#include "entities/movement/cover_user_component.h"
#include "entities/movement/movement_sim_component.h"

namespace Vantor {

void CharacterBody::UpdateCharacterColliders(Entity& entity) {
  auto* limbs = entity.Get<CharacterLimbSimComponent>();
  if (!limbs || !entity.Has<CoverUserComponent>()) return;
  // False means that the posture is unchanged, so the sphere's height is still right.
  if (!limbs->AdjustCollidersForCrouch(ShouldCharacterBeCrouching(entity))) return;
  if (auto* aim_assist = entity.Get<AimAssistComponent>()) {
    // Read after the adjustment, because the height depends on the limbs' new pose.
    aim_assist->SetVerticalPosition(limbs->GetAimAssistHeight());
  }
}

void CharacterBody::EnableCharacterColliders(Entity& entity, bool is_enabled) {
  // A character may lack aim assist, but missing limbs are logged as an error.
  if (auto* aim_assist = entity.Get<AimAssistComponent>()) aim_assist->SetEnabled(is_enabled);
  if (auto* limbs = entity.Get<CharacterLimbSimComponent>()) {
    limbs->SetCollidersEnabled(is_enabled);
  } else {
    Debug::LogError("[EnableCharacterColliders] Invalid entity, no CharacterLimbSimComponent!");
  }
}

bool CharacterBody::ShouldCharacterBeCrouching(const Entity& entity) {
  const auto* character = entity.Get<CharacterComponent>();
  if (!character || entity.Is(&IncapacitatedComponent::IsIncapacitated, Capability::Movement)) {
    return false;
  }
  // While the character moves, cover is not considered. True doesn't lower the limb colliders
  // here, since AdjustCollidersForCrouch ignores crouching during movement.
  if (entity.Is(&MovementSimComponent::IsMoving)) return character->CrouchWhenRunning;
  // `IsInCover` already checks that the character is in the idle stance, with its weapon lowered.
  return entity.Is(&CoverUserComponent::IsInCover);
}

}  // namespace Vantor
