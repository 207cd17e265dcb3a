/*
 * Animates people: how they run, stop, turn, take cover, aim and fight hand to hand. `PreProcess`
 * first works out where the character is between its last spot and the next one and stores that in
 * `stride_`; `UpdatePose` and its helpers then rely on these values, so the order must stay. A
 * moving character gets its run updated, a standing one its aim. `ChooseState` puts melee before
 * the states of the base class and status effects after them. Most angles are blended over several
 * frames with `Approach`.
 */
#include "presentation/animation/animation_humanoid_component.h"

#include <cmath>

#include "combat/buffs/buff_sim_component.h"
#include "combat/entity_utils.h"
#include "combat/motion/rotation_behaviors.h"
#include "entities/movement/cover_user_component.h"
#include "entities/movement/location.h"
#include "entities/movement/look_sim_component.h"
#include "entities/movement/movement_view_component.h"
#include "entities/movement/rotation_components.h"
#include "entities/movement/stance_sim_component.h"
#include "entities/nodes/node_movement_component.h"
#include "entities/nodes/node_network.h"
#include "presentation/animation/aim_angles.h"
#include "presentation/animation/animation_parameters.h"
#include "presentation/bodies/melee_views.h"

namespace Vantor {
namespace {

// Within this distance of a spot, a run counts as starting or stopping.
constexpr float kStopRange = 2;
// Seconds for which a character still counts as stopping after it stands.
constexpr float kPostStopTime = 0.1F;
// The least distances to the last stop and to the next one at which characters run upright.
constexpr float kUprightFrom = 0.5F;
constexpr float kUprightUntil = 3;
// Height above the character's position from which the tilt of its aim is measured.
constexpr float kAimHeight = 1.7F;
// Degrees that the upper body may turn away from the feet before they follow.
constexpr float kFootStep = 45;
constexpr float kFootStepTime = 0.5F;
// Degrees a second.
constexpr float kAimTurnSpeed = 100;
constexpr float kRunTypeBlendSpeed = 200;
constexpr float kSlopeRiseSpeed = 300;
constexpr float kSlopeFallSpeed = 150;

// The entity must have a `NodeMovementComponent`. The result may be null.
const NodePoint* GetSpotAhead(const Entity& entity) {
  return entity.Get<NodeMovementComponent>()->GetNodeDestinationSpot();
}

float GetModelDistance(const Entity& entity, const Vector3& point) {
  return Length(point - entity.Get<LocationViewComponent>()->GetPosition());
}

// An entity without a stance counts as ready.
bool IsReadyOrWarmingUp(const Entity& entity) {
  const auto* stance = entity.Get<StanceSimComponent>();
  return !stance || stance->IsWarmingUp() || stance->IsReady();
}

// A leap and the return share two values, 0 while rising and 1 while falling; 2 is for the phases
// on the ground.
int32_t GetMeleeAnimState(const MeleeAttackViewComponent& attack) {
  switch (attack.GetCurrentState()) {
    case MeleeState::LeapToAttack:
    case MeleeState::Returning:
      return attack.IsFalling() ? 1 : 0;
    case MeleeState::Attacking:
    case MeleeState::LandedBack:
      return 2;
    default:
      return 0;
  }
}

}  // namespace

void AnimationHumanoidComponent::OnDetached(Entity& entity) {
  stride_ = {};
  AnimationCharacterComponent::OnDetached(entity);
}

// `IsInStopRange` turns false once a run is more than 2 from both its spots, and true again when
// the character stands, not when it comes near the next spot. On a straight run between spots less
// than 4 apart it stays true, which rules out the animated half turn.
void AnimationHumanoidComponent::PreProcess(float dt) {
  const Entity& entity = *GetAttachedEntity();
  const NodePoint* spot = GetSpotAhead(entity);
  if (!EntityUtils::IsEntityMoving(entity)) {
    // The timer was filled in the last moving frame near the spot, so the stop lasts a little
    // longer than the movement.
    stride_.PostStopTimer = std::max(stride_.PostStopTimer - dt, 0.0F);
    stride_.IsTransitioningToStop = stride_.PostStopTimer > 0;
    if (!std::exchange(stride_.IsInStopRange, true)) {
      // Happens once per stop. A half turn that the animator hasn't used yet would otherwise play
      // at the start of the next run.
      animator_->ResetTrigger(AnimationParameters::RUN_180);
    }
    // The spot where the character stands is the start of its next run.
    stride_.LastSpot = spot ? std::optional(spot->Position) : std::nullopt;
  } else if (spot) {
    stride_.IsTransitioningToStop = GetModelDistance(entity, spot->Position) <= kStopRange;
    if (stride_.IsTransitioningToStop) {
      stride_.PostStopTimer = kPostStopTime;
    } else if (stride_.LastSpot && GetModelDistance(entity, *stride_.LastSpot) > kStopRange) {
      stride_.IsInStopRange = false;
    }
  }
  animator_->SetBool(AnimationParameters::IN_STOP_RANGE, stride_.IsInStopRange);
}

void AnimationHumanoidComponent::UpdatePose(float dt) {
  const Entity& entity = *GetAttachedEntity();
  const bool is_moving = EntityUtils::IsEntityMoving(entity);
  stride_.Rotate45Timer = std::max(stride_.Rotate45Timer - dt, 0.0F);
  UpdateCoverState(entity);
  UpdateFacing(entity);
  UpdateRotateAngle(entity);
  is_moving ? UpdateRun(entity, dt) : UpdateAiming(entity, dt);

  // Later lines override earlier ones: 0 is for stopping or not being ready, 1 for standing ready
  // and 2 for running. A runner at 1.5 from its spot already gets 0.
  int32_t motivation = IsReadyOrWarmingUp(entity) ? 1 : 0;
  if (is_moving) motivation = 2;
  if (stride_.IsTransitioningToStop) motivation = 0;
  animator_->SetInteger(AnimationParameters::MOTIVATION, motivation);
}

void AnimationHumanoidComponent::UpdateCoverState(const Entity& entity) {
  const auto* cover = entity.Get<CoverUserComponent>();
  if (!cover) return;
  // During melee the cover must be reached, as `IsAtCover` tells, whatever `IsInCover` says.
  bool has_cover = EntityUtils::IsInMelee(entity) ? cover->IsAtCover() : cover->IsInCover();
  if (stride_.IsTransitioningToStop) {
    // The character slides the last bit, already crouching.
    const NodePoint* spot = GetSpotAhead(entity);
    has_cover = spot && spot->Type == NodePointType::CoverCrouching && cover->IsEnabled();
  }
  animator_->SetBool(AnimationParameters::HAS_COVER, has_cover);
}

// Cover takes precedence over a passage. If neither gives a direction, the animator keeps the last
// one.
void AnimationHumanoidComponent::UpdateFacing(const Entity& entity) {
  for (const NodePointType type : {NodePointType::CoverCrouching, NodePointType::PassThrough}) {
    if (const auto is_left = HumanoidRotationSimBehavior::TryGetFacingDirection(entity, type)) {
      return animator_->SetBool(AnimationParameters::FACING_LEFT, *is_left);
    }
  }
}

void AnimationHumanoidComponent::UpdateRotateAngle(const Entity& entity) {
  const auto& rotation = *entity.Get<RotationViewComponent>();
  const Vector3 destination = rotation.GetDestinationFacingDir();
  // The angle is taken when the destination changes and then kept, so a turn from 0 to 90 remains
  // 90 while the body is at 30. During a stop it is measured anew in each frame. The exchange
  // stands first so that it runs in both cases.
  if (std::exchange(stride_.PreviousDestinationFacing, destination) != destination ||
      stride_.IsTransitioningToStop) {
    const float turn = GetTurnBetween(rotation.GetCurrentFacingDir(), destination);
    // Half turns may come out as 179 or -179 degrees; the absolute value gives both the same
    // direction.
    animator_->SetFloat(AnimationParameters::ROTATE_ANGLE,
                        rotation.IsTurning180() ? std::abs(turn) : turn);
  } else if (!rotation.IsRotating()) {
    animator_->SetFloat(AnimationParameters::ROTATE_ANGLE, 0);
  }
}

void AnimationHumanoidComponent::UpdateRun(const Entity& entity, float dt) {
  using AnimationParameters::RUN_ANGLE;
  const bool is_turning = entity.Get<RotationViewComponent>()->IsTurning180();
  const float slope = GetElevation(entity.Get<MovementViewComponent>()->GetLeg().GetDirection());
  // The angle rises faster than it falls: in a frame of 0.02 seconds by up to 6 degrees, but down
  // by 3.
  const float speed = animator_->GetFloat(RUN_ANGLE) <= slope ? kSlopeRiseSpeed : kSlopeFallSpeed;
  // Elevations lie between -90 and 90, so a step of 180 reaches the slope at once during a half
  // turn.
  Approach(RUN_ANGLE, slope, is_turning ? 180 : speed * dt);

  if (const NodePoint* spot = GetSpotAhead(entity)) {
    // On a straight run of 10, the character is upright at 5, but not at 0.4, which is too near
    // the start, nor at 7.5, with 2.5 left. The blend from 0 to 90 takes 0.45 seconds.
    const bool is_upright = !stride_.HasTriggered180Turn && stride_.LastSpot &&
                            GetModelDistance(entity, *stride_.LastSpot) > kUprightFrom &&
                            GetModelDistance(entity, spot->Position) > kUprightUntil;
    stride_.RunTypeBlend =
        MoveTowards(stride_.RunTypeBlend, is_upright ? 90 : 0, kRunTypeBlendSpeed * dt);
    animator_->SetFloat(AnimationParameters::RUN_TYPE, stride_.RunTypeBlend);
  }

  if (!is_turning) {
    stride_.HasTriggered180Turn = false;
  } else if (!stride_.IsInStopRange && !std::exchange(stride_.HasTriggered180Turn, true)) {
    animator_->SetTrigger(AnimationParameters::RUN_180);
  }
}

void AnimationHumanoidComponent::UpdateAiming(const Entity& entity, float dt) {
  const BaseRotationSimBehavior* behavior =
      entity.Get<RotationSimComponent>()->GetRotationFacingBehavior();
  // With other behaviors yaw and tilt keep their last values.
  if (!behavior || !behavior->FacesAimingDirection()) return;
  const auto* melee = entity.Get<MeleeAttackSimComponent>();
  float yaw = 0;
  float tilt = 0;
  // In a melee attack both angles return to 0. A character that isn't ready keeps its yaw at 0 but
  // still tilts.
  if (!melee || !melee->IsInMeleeAttack()) {
    const Vector3 aim = entity.Get<LookSimComponent>()->GetPointOfInterest() -
                        entity.Get<LocationViewComponent>()->GetPosition();
    if (IsReadyOrWarmingUp(entity)) {
      yaw = FollowWithFeet(MathUtils::CalculateAngleFacingUsingDirection(aim));
    }
    // A target 1.7 above the character's position therefore gives a tilt of 0.
    tilt = GetElevation(aim - Vector3::Up() * kAimHeight);
  }
  Approach(AnimationParameters::YAW, yaw, kAimTurnSpeed * dt);
  Approach(AnimationParameters::TILT, tilt, kAimTurnSpeed * dt);
}

// Returns the yaw that is left for the upper body. With the feet at 0 and a heading of 60, the
// feet move to 45 and 15 remains. With 100, 55 remains, and the next call takes another step and
// leaves 10.
float AnimationHumanoidComponent::FollowWithFeet(float heading) {
  float yaw = heading - stride_.AimFacingAngle;
  MathUtils::AngleBound180(yaw);
  if (std::abs(yaw) <= kFootStep) return yaw;

  const float step = std::copysign(kFootStep, yaw);
  stride_.AimFacingAngle += step;
  // Steps in quick succession share one animation; the feet's angle advances even without a
  // trigger.
  if (stride_.Rotate45Timer <= 0) {
    animator_->SetTrigger(AnimationParameters::ROTATE_45);
    stride_.Rotate45Timer = kFootStepTime;
  }
  return yaw - step;
}

// Starts from the value in the animator, so no copy has to be kept in step with it.
void AnimationHumanoidComponent::Approach(std::string_view parameter, float target, float step) {
  animator_->SetFloat(parameter, MoveTowards(animator_->GetFloat(parameter), target, step));
}

// Runs in each frame of a living character, so the parameters set here follow the phases of an
// attack even while the state, and thus its trigger, stays the same. They are written before the
// base class sets the trigger.
AnimationCharacterComponent::AnimationState AnimationHumanoidComponent::ChooseState() {
  const Entity& entity = *GetAttachedEntity();
  if (const auto* attack = entity.Get<MeleeAttackViewComponent>(); attack && attack->IsInMelee()) {
    animator_->SetBool(AnimationParameters::MELEE_TARGET_LEFT,
                       entity.Get<MeleeAttackSimComponent>()->GetAttack().TargetOnLeft);
    animator_->SetInteger(AnimationParameters::MELEE_STATE, GetMeleeAnimState(*attack));
    return AnimationState::MeleeAttack;
  }
  // A defense is animated only from its strike on, until it ends.
  const auto* defense = entity.Get<MeleeDefenseViewComponent>();
  // The strike enters the state; after that the second condition holds it through the later
  // phases.
  if (defense && defense->IsInMeleeDefense() &&
      (defense->GetCurrentState() == MeleeDefenseState::Attacking ||
       GetCurrentState() == AnimationState::MeleeDefense)) {
    return AnimationState::MeleeDefense;
  }
  const AnimationState state = AnimationCharacterComponent::ChooseState();
  if (state != AnimationState::Ranged) return state;

  const auto* buffs = entity.Get<BuffSimComponent>();
  // Without buffs the effect is 0, which is also written, so an expired effect doesn't linger in
  // the animator.
  const int32_t effect = buffs ? buffs->GetTopStatusEffect() : 0;
  animator_->SetInteger(AnimationParameters::STATUS_EFFECT_STATE, effect);
  return effect > 0 ? AnimationState::StatusEffect : AnimationState::Ranged;
}

}  // namespace Vantor
