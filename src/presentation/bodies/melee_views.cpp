#include "presentation/bodies/melee_views.h"

#include <utility>

#include "entities/movement/location.h"

namespace Vantor {

template <class State>
static bool IsBehind(State shown, State simulated) {
  return shown != simulated && (simulated == State::Ready || shown < simulated);
}

void MeleeAttackViewComponent::OnDetached(Entity&) {
  version_ = 0;
  shown_ = {};
  is_falling_ = false;
}

void MeleeAttackViewComponent::Update(float dt) {
  const auto& sim = *GetAttachedEntity()->Get<MeleeAttackSimComponent>();
  if (std::exchange(version_, sim.GetVersion()) != sim.GetVersion()) {
    shown_ = {.CurrentState = MeleeState::PrepJump,
              .OriginPos = GetAttachedEntity()->Get<LocationViewComponent>()->GetGroundPosition(),
              .DestinationPos = sim.GetAttack().DestinationPos};
    is_falling_ = false;
  }
  if (IsInMelee()) {
    shown_.StateTimer += dt;
    Advance(sim.GetConstants());
  }

  const MeleeState simulated = sim.GetAttack().CurrentState;
  if (!IsBehind(shown_.CurrentState, simulated)) return;
  // A leap that is cut short must not leave the model in the air.
  if (shown_.CurrentState == MeleeState::LeapToAttack ||
      shown_.CurrentState == MeleeState::Returning) {
    Place(GetAttachedEntity()->Get<LocationSimComponent>()->GetGroundPosition(), 0);
  }
  shown_.CurrentState = simulated;
  shown_.StateTimer = 0;
}

void MeleeAttackViewComponent::Advance(const MeleeConstants& constants) {
  const MeleeState& state = shown_.CurrentState;
  if (state == MeleeState::PrepJump) WaitFor(constants.PrepJumpTime, MeleeState::LeapToAttack);
  if (state == MeleeState::LeapToAttack) {
    Leap(constants, shown_.OriginPos, shown_.DestinationPos, MeleeState::Attacking);
  }
  if (state == MeleeState::PrepReturn) WaitFor(constants.PrepReturnTime, MeleeState::Returning);
  if (state == MeleeState::Returning) {
    Leap(constants, shown_.DestinationPos, shown_.OriginPos, MeleeState::LandedBack);
  }
}

void MeleeAttackViewComponent::WaitFor(float time, MeleeState next) {
  if (shown_.StateTimer < time) return;
  shown_.StateTimer -= time;
  shown_.CurrentState = next;
}

void MeleeAttackViewComponent::Leap(const MeleeConstants& constants, const Vector3& from,
                                    const Vector3& to, MeleeState next) {
  const JumpPoint point = constants.ProcessJumping(from, to, shown_.StateTimer);
  is_falling_ = point.IsFalling;
  Place(point.GroundPosition, point.Height);
  WaitFor(constants.JumpTime, next);
}

void MeleeAttackViewComponent::Place(const Vector3& ground_position, float height) const {
  auto& location = *GetAttachedEntity()->Get<LocationViewComponent>();
  location.MoveTo(ground_position);
  location.SetHeightOffset(height);
}

void MeleeDefenseViewComponent::OnDetached(Entity&) {
  version_ = 0;
  state_ = MeleeDefenseState::Ready;
  is_facing_attacker_ = false;
}

void MeleeDefenseViewComponent::Update() {
  const auto& sim = *GetAttachedEntity()->Get<MeleeDefenseSimComponent>();
  if (std::exchange(version_, sim.GetVersion()) != sim.GetVersion()) {
    state_ = MeleeDefenseState::FaceAttacker;
    is_facing_attacker_ = false;
  }
  // Leaves a frame for the turn toward the attacker to begin.
  if (state_ == MeleeDefenseState::FaceAttacker && std::exchange(is_facing_attacker_, true)) {
    state_ = MeleeDefenseState::Attacking;
  }
  if (IsBehind(state_, sim.GetDefense().CurrentState)) state_ = sim.GetDefense().CurrentState;
}

void MeleeViewSystem::OnSystemViewFrameTime(float dt, Entity& entity) {
  if (auto* attack = entity.Get<MeleeAttackViewComponent>()) attack->Update(dt);
  if (auto* defense = entity.Get<MeleeDefenseViewComponent>()) defense->Update();
}

}  // namespace Vantor
