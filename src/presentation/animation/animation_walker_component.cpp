#include "presentation/animation/animation_walker_component.h"

#include <cmath>

#include "combat/entity_utils.h"
#include "combat/health/health_sim_component.h"
#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "entities/characters/character_component.h"
#include "entities/characters/model_locator_component.h"
#include "entities/movement/look_sim_component.h"
#include "entities/movement/rotation_components.h"
#include "platform/math/numbers.h"
#include "presentation/animation/aim_angles.h"
#include "presentation/animation/animation_parameters.h"

namespace Vantor {

/// Degrees a second.
static constexpr float kWalkerGunTurnSpeed = 5;
/// The body turns by up to this angle without a step.
static constexpr float kWalkerStepAngle = 45;

void AnimationWalkerComponent::Initialize(const Ref<Animator>& animator) {
  AnimationCharacterComponent::Initialize(animator);
  const Entity& entity = *GetAttachedEntity();
  aim_speed_ = std::abs(Service::GetContentDatabase().GetFloat(
      entity.Get<CharacterComponent>()->CharacterUid, CharactersColumnId::AimSpeed));
  last_destination_facing_ = entity.Get<RotationSimComponent>()->GetDestinationFacingDir();
}

void AnimationWalkerComponent::PreProcess(float) {
  const auto* health = GetAttachedEntity()->Get<HealthSimComponent>();
  if (!health) return;
  animator_->SetInteger(AnimationParameters::DAMAGE_STATE,
                        Numbers::ToInt32((1 - health->GetPercentHealth()) * 4));
}

void AnimationWalkerComponent::UpdatePose(float dt) {
  const Entity& entity = *GetAttachedEntity();
  UpdateFacing(entity);
  UpdateAiming(entity, dt);
  animator_->SetInteger(AnimationParameters::MOTIVATION,
                        EntityUtils::IsEntityMoving(entity) ? 2 : 0);
}

void AnimationWalkerComponent::UpdateFacing(const Entity& entity) {
  const Vector3 facing = entity.Get<RotationSimComponent>()->GetDestinationFacingDir();
  if (facing == last_destination_facing_) return;
  const float turn = GetTurnBetween(std::exchange(last_destination_facing_, facing), facing);
  animator_->ResetTrigger(AnimationParameters::TURN_LEFT);
  animator_->ResetTrigger(AnimationParameters::TURN_RIGHT);
  if (std::abs(turn) <= kWalkerStepAngle) return;
  animator_->SetTrigger(turn > 0 ? AnimationParameters::TURN_RIGHT
                                 : AnimationParameters::TURN_LEFT);
}

void AnimationWalkerComponent::UpdateAiming(const Entity& entity, float dt) {
  float yaw = 0;
  float tilt = 0;
  if (const auto* look = entity.Get<LookSimComponent>()) {
    const SceneObject& model = *animator_->GetObject();
    const Vector3& point = look->GetPointOfInterest();
    if (!EntityUtils::IsEntityMoving(entity)) {
      yaw = std::clamp(GetTurnBetween(model.GetForward(), point - model.GetPosition()), -90.0F,
                       90.0F);
    }
    const Ref<SceneObject> gun = entity.Get<ModelLocatorComponent>()->Get("ROTATE_gun");
    tilt = std::abs(GetElevation(point - (gun ? *gun : model).GetPosition()));
  }
  using AnimationParameters::TILT;
  using AnimationParameters::YAW;
  animator_->SetFloat(YAW, MoveTowards(animator_->GetFloat(YAW), yaw, aim_speed_ * dt));
  animator_->SetFloat(TILT, MoveTowards(animator_->GetFloat(TILT), tilt, kWalkerGunTurnSpeed * dt));
}

}  // namespace Vantor
