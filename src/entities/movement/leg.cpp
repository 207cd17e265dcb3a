/*
 * Tracks progress on a straight path both as time and as a fraction. `SetSpeed` derives direction
 * and duration from the end points, then sets the elapsed time from the fraction, so the owner
 * should call `UpdatePercentComplete` after `AddTime` and before a change of speed, or the time
 * added since is lost.
 */
#include "entities/movement/leg.h"

#include "core/utils/math_utils.h"
#include "entities/state_hash.h"

namespace Vantor {

Vector3 Leg::GetPosition() const {
  // Without speed the time doesn't determine the position.
  const bool has_time = total_time_ > 0 || !is_enroute_;
  if (has_time && time_ <= 0) return start_;
  if (has_time && time_ >= total_time_) return destination_;
  return start_ + (destination_ - start_) * percent_complete_;
}

bool Leg::Set(const Vector3& start, const Vector3& destination, float speed) {
  if (start == start_ && destination == destination_) return false;
  return Resume(start, destination, 0, speed);
}

bool Leg::Resume(const Vector3& start, const Vector3& destination, float percent_complete,
                 float speed) {
  if (!IsFinite(start) || !IsFinite(destination)) return false;
  start_ = start;
  destination_ = destination;
  percent_complete_ = percent_complete;
  SetSpeed(speed);
  return true;
}

void Leg::SetSpeed(float speed) {
  const Vector3 way = destination_ - start_;
  const float distance = Length(way);
  is_enroute_ = !MathUtils::IsZero(way);
  direction_ = is_enroute_ ? way / distance : Vector3();
  // With a time unit of 1000, a distance of 10 at speed 5 takes 2000; if a quarter is already
  // done, `time_` becomes 500. Without speed both are 0, and `GetPosition` relies on the fraction
  // instead.
  total_time_ = is_enroute_ && speed > 0 ? distance * time_unit_ / speed : 0;
  time_ = total_time_ * percent_complete_;
}

void Leg::AddState(StateHash& hash) const {
  hash.Add(start_, destination_, direction_, is_enroute_, total_time_, time_, percent_complete_);
}

Vector3 TakeNextWaypoint(std::vector<Vector3>& waypoints) {
  // The list must not be empty.
  const Vector3 next = waypoints.back();
  waypoints.pop_back();
  return next;
}

}  // namespace Vantor
