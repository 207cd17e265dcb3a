/*
 * Moves bodies vertically to a goal, either by their ground position or by their offset above the
 * ground. The simulation systems call StepSim, which updates the speed and ends the motion on
 * arrival. The view systems call StepView on the same component, with a height of their own, and
 * so follow the simulation's goal and speed.
 */
#include "entities/movement/vertical_motion.h"

#include "core/utils/math_utils.h"
#include "entities/movement/location.h"
#include "entities/state_hash.h"
#include "game/game_utils.h"

namespace Vantor {
namespace {

/// Does nothing for a body without a location or a motion.
template <class Location, class Motion, class Move>
void MoveBody(Entity& entity, const Move& move) {
  auto* location = entity.Get<Location>();
  auto* motion = entity.Get<Motion>();
  if (location && motion) move(*location, *motion);
}

void SetGroundHeight(auto& location, float height) {
  Vector3 position = location.GetGroundPosition();
  if (height == position.Y) return;
  position.Y = height;
  location.MoveTo(position);
}

void SetHeightOffset(auto& location, float offset) {
  if (offset != location.GetHeightOffset()) location.SetHeightOffset(offset);
}

}  // namespace

void VerticalMotion::Begin(float goal, float speed) {
  goal_ = goal;
  speed_ = speed;
  is_active_ = true;
}

float VerticalMotion::StepSim(float height, float dt) {
  if (!is_active_ || MathUtils::IsEqual(goal_, height)) return height;
  UpdateSpeed(dt);
  const float next = GetNextHeight(height, dt);
  // An exact comparison is enough, as GetNextHeight returns goal_ itself on arrival.
  if (next == goal_) {
    is_active_ = false;
    is_view_behind_ = true;
  }
  return next;
}

float VerticalMotion::StepView(float height, float dt) {
  // Uses the speed that the last StepSim left. A view that arrives first waits at the goal.
  if (is_active_) return MathUtils::IsEqual(goal_, height) ? height : GetNextHeight(height, dt);
  if (!is_view_behind_) return height;
  // The simulation has arrived, so the view jumps the rest of the way, once.
  is_view_behind_ = false;
  return goal_;
}

void GravitySimComponent::SetFinalY(float height, float speed, float acceleration) {
  Begin(height, speed);
  acceleration_ = acceleration;
}

void GravitySimComponent::UpdateSpeed(float dt) {
  // Runs before the height is computed: from rest, with acceleration 10 and dt 0.1, the first step
  // already falls by 0.1.
  if (acceleration_ > 0) speed_ += acceleration_ * dt;
}

float GravitySimComponent::GetNextHeight(float height, float dt) const {
  if (acceleration_ <= 0 || speed_ < 0) return goal_;
  const float next = height - dt * speed_;
  // From height 1 to goal 0 at speed 4, a dt of 0.1 gives 0.6, while 0.5 gives -1, which becomes
  // 0.
  return speed_ > 0 && next < goal_ ? goal_ : next;
}

float LevitationSimComponent::GetNextHeight(float height, float dt) const {
  if (speed_ == 0) return goal_;
  // Up, or down if the goal is below the ground. For a goal of 0, the body's height decides.
  const float outward = (goal_ != 0 ? goal_ : height) < 0 ? -1.0F : 1.0F;
  const float next = height + outward * (dt * speed_);
  // The factor lets one test serve both sides of the ground: with goal -2, height -1.5, speed 4
  // and dt 0.25, next is -2.5, and 2.5 > 2 yields -2. A speed leading away from the goal also
  // counts as past it.
  const bool is_past = speed_ > 0 ? next * outward > goal_ * outward  //
                                  : next * outward < goal_ * outward;
  return is_past ? goal_ : next;
}

void GravitySimSystem::OnSystemSimTime(uint32_t dt, Entity& entity) {
  const float seconds = static_cast<float>(dt) * GameUtils::MS_TO_S;
  MoveBody<LocationSimComponent, GravitySimComponent>(entity, [&](auto& location, auto& gravity) {
    SetGroundHeight(location, gravity.StepSim(location.GetGroundPosition().Y, seconds));
    // Doesn't wait for the view, since a server has none, and both simulations must agree.
    if (!gravity.IsActive()) RemoveEntity(entity);
  });
}

void GravityViewSystem::OnSystemViewFrameTime(float dt, Entity& entity) {
  MoveBody<LocationViewComponent, GravitySimComponent>(entity, [&](auto& location, auto& gravity) {
    SetGroundHeight(location, gravity.StepView(location.GetGroundPosition().Y, dt));
    // Testing only IsActive here could drop the entity before the StepView that brings the view to
    // the goal.
    if (gravity.IsOver()) RemoveEntity(entity);
  });
}

void LevitationSimSystem::OnSystemSimTime(uint32_t dt, Entity& entity) {
  const float seconds = static_cast<float>(dt) * GameUtils::MS_TO_S;
  MoveBody<LocationSimComponent, LevitationSimComponent>(entity, [&](auto& location, auto& motion) {
    SetHeightOffset(location, motion.StepSim(location.GetHeightOffset(), seconds));
  });
}

void LevitationViewSystem::OnSystemViewFrameTime(float dt, Entity& entity) {
  MoveBody<LocationViewComponent, LevitationSimComponent>(
      entity, [&](auto& location, auto& motion) {
        SetHeightOffset(location, motion.StepView(location.GetHeightOffset(), dt));
      });
}

void VerticalMotion::AddMotion(StateHash& hash) const { hash.Add(goal_, speed_, is_active_); }

void GravitySimComponent::AddState(StateHash& hash) const {
  AddMotion(hash);
  // Later speeds depend on the acceleration, so a difference in it must show before the heights
  // diverge.
  hash.Add(acceleration_);
}

void LevitationSimComponent::AddState(StateHash& hash) const { AddMotion(hash); }

}  // namespace Vantor
