#include "entities/movement/rotation_components.h"

#include "core/utils/math_utils.h"
#include "entities/entity.h"
#include "entities/state_hash.h"
#include "game/game_utils.h"

namespace Vantor {
namespace {

/// Smaller angles, in degrees, are rounding errors, and must not cause another step.
constexpr float kMinAngle = 0.001F;

/// False, without any change, if `direction` has no length.
bool LookAlong(const Vector3& direction, Quaternion& rotation) {
  const Vector3 unit = Normalized(direction);
  if (!(Dot(unit, unit) > 0)) return false;
  rotation = Quaternion::Look(unit);
  return true;
}

}  // namespace

void Facing::Turn(float degrees, bool to_the_right) {
  const Vector3 current = MathUtils::Flatten(GetCurrentFacingDir());
  const Vector3 destination = MathUtils::Flatten(GetDestinationFacingDir());
  // A turn about the vertical axis doesn't change the pitch. The pitch therefore jumps with the
  // last step, or at once if one of the two directions is vertical.
  const bool can_turn = !MathUtils::IsZero(current) && !MathUtils::IsZero(destination);
  if (!can_turn || AngleBetween(current, destination) < degrees + kMinAngle) {
    current_ = destination_;
    return;
  }
  // A turn by 180 degrees always goes to the right. The tolerance is needed since the sine is
  // seldom exactly 0.
  const float sine = Cross(Normalized(current), Normalized(destination)).Y;
  const float sign = to_the_right || sine > -1e-5F ? 1.0F : -1.0F;
  current_ = (Quaternion::FromAxis(degrees * sign, Vector3::Up()) * current_).Normalized();
}

void BaseRotationSimBehavior::AddState(StateHash& hash) const {
  hash.Add(is_turning_180_, version_);
}

void RotationSimComponent::Initialize(float speed, const Vector3& facing, bool is_pitch_locked,
                                      std::unique_ptr<BaseRotationSimBehavior> behavior) {
  speed_ = default_speed_ = speed;
  is_pitch_locked_ = is_pitch_locked;
  behavior_ = std::move(behavior);
  SetCurrentFacing(facing);
}

void RotationSimComponent::SetCurrentFacing(const Vector3& direction) {
  if (SetDestinationFacing(direction)) current_ = destination_;
}

bool RotationSimComponent::SetDestinationFacing(const Vector3& direction) {
  const Vector3 facing = is_pitch_locked_ ? MathUtils::Flatten(direction) : direction;
  return !MathUtils::IsZero(facing) && LookAlong(facing, destination_);
}

void RotationSimComponent::Update(uint32_t dt) {
  if (behavior_) behavior_->UpdateDestination(*GetAttachedEntity(), *this);
  if (!IsRotating()) return;
  Turn(static_cast<float>(dt) * speed_ * GameUtils::MS_TO_S,
       behavior_ && behavior_->IsTurning180());
}

void RotationSimComponent::OnDetached(Entity&) {
  current_ = destination_ = {};
  is_pitch_locked_ = false;
  default_speed_ = speed_ = 0;
  behavior_.reset();
}

void RotationViewComponent::SetFacing(const Vector3& direction) { LookAlong(direction, current_); }

void RotationViewComponent::Update(const RotationSimComponent& sim, float dt) {
  const BaseRotationSimBehavior* behavior = sim.GetRotationFacingBehavior();
  destination_ = sim.GetDestinationFacingRot();
  if (behavior) {
    const auto aim = behavior->GetViewDirection(*GetAttachedEntity());
    if (aim) LookAlong(*aim, destination_);
    if (version_ != behavior->GetVersion()) {
      version_ = behavior->GetVersion();
      is_turning_180_ = true;
      return;  // The animation starts one frame before the turn.
    }
  }
  if (IsRotating()) {
    Turn(sim.GetSpeed() * dt, behavior && behavior->IsTurning180());
  } else {
    is_turning_180_ = false;
  }
}

void RotationViewComponent::OnDetached(Entity&) {
  current_ = destination_ = {};
  is_turning_180_ = false;
  version_ = 0;
}

void RotationSimComponent::AddState(StateHash& hash) const {
  hash.Add(current_, destination_, is_pitch_locked_, default_speed_, speed_, behavior_.get());
}

}  // namespace Vantor
