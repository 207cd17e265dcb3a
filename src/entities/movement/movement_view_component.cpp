#include "entities/movement/movement_view_component.h"

#include "entities/movement/location.h"
#include "entities/movement/movement_sim_component.h"
#include "game/game_utils.h"

namespace Vantor {

void MovementViewComponent::Update(const MovementSimComponent& sim, LocationViewComponent& location,
                                   float dt) {
  DetectChange(sim, location);
  if (halt_timer_ > 0) {
    halt_timer_ -= dt;
  } else if (IsMoving(sim)) {
    location.MoveTo(UpdatePosition(dt));
  }
}

bool MovementViewComponent::IsMoving(const MovementSimComponent& sim) const {
  return leg_.IsEnroute() && sim.IsEnabled() && speed_ > 0;
}

void MovementViewComponent::StopMoving(const Vector3& location) {
  leg_.Set(location, location, speed_);
  halt_timer_ = 0;
}

void MovementViewComponent::DetectChange(const MovementSimComponent& sim,
                                         LocationViewComponent& location) {
  if (speed_ != sim.GetTotalSpeed()) {
    speed_ = sim.GetTotalSpeed();
    leg_.SetSpeed(speed_);
  }
  if (last_sim_version_ == sim.GetVersion()) return;
  last_sim_version_ = sim.GetVersion();

  const Vector3& destination = sim.GetLeg().GetDestination();
  if (!sim.IsEnabled()) {
    // The view doesn't move while movement is disabled, so it can't catch up by itself.
    location.MoveTo(sim.GetPosition());
    leg_.Resume(location.GetGroundPosition(), destination, sim.GetLeg().GetPercentComplete(),
                speed_);
  } else if (leg_.GetDestination() != destination) {
    StartMovingTo(location.GetGroundPosition(), destination);
  }
  CopyDestinations(sim.GetDestinations());
  while (!leg_.IsEnroute() && !destinations_.empty()) {
    leg_.Set(location.GetGroundPosition(), TakeNextWaypoint(destinations_), speed_);
  }
  halt_timer_ = sim.GetHaltTimer() * GameUtils::MS_TO_S;
}

Vector3 MovementViewComponent::UpdatePosition(float dt) {
  leg_.AddTime(dt);
  while (leg_.IsTimeOver()) {
    const Vector3 waypoint = leg_.GetDestination();
    if (destinations_.empty()) {
      StopMoving(waypoint);
      return waypoint;
    }
    leg_.Set(waypoint, TakeNextWaypoint(destinations_), speed_);
    leg_.RestartTime();
  }
  leg_.UpdatePercentComplete();
  return leg_.GetPosition();
}

void MovementViewComponent::OnDetached(Entity&) {
  destinations_.clear();
  leg_.Reset();
  speed_ = 0;
  last_sim_version_ = 0;
  halt_timer_ = 0;
}

}  // namespace Vantor
