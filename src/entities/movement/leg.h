#pragma once

#include <vector>

#include "core/vantor.h"
#include "platform/math/vector.h"

namespace Pellix {
class StateHash;
}

namespace Vantor {

/// A straight path to the next waypoint, and the progress on it.
class Leg {
 public:
  /// `time_unit`: 1 if the owner's times are in seconds, 1000 if they are in milliseconds.
  explicit Leg(float time_unit) : time_unit_(time_unit) {}

  const Vector3& GetStart() const { return start_; }
  const Vector3& GetDestination() const { return destination_; }
  /// Of length 1, or zero when the leg is so short that it counts as done.
  const Vector3& GetDirection() const { return direction_; }
  bool IsEnroute() const { return is_enroute_; }
  float GetPercentComplete() const { return percent_complete_; }
  Vector3 GetPosition() const;

  /// Begins a new leg. False, without any change, if it is the present leg or a point isn't finite.
  bool Set(const Vector3& start, const Vector3& destination, float speed);
  /// Begins a leg on which `percent_complete` (0 to 1) is already done. False, without any change,
  /// if a point is not finite.
  bool Resume(const Vector3& start, const Vector3& destination, float percent_complete,
              float speed);
  /// Keeps the progress.
  void SetSpeed(float speed);
  void Reset() { *this = Leg(time_unit_); }

  void AddTime(float dt) { time_ += dt; }
  bool IsTimeOver() const { return time_ >= total_time_; }
  void RestartTime() { time_ = 0; }
  void UpdatePercentComplete() { percent_complete_ = time_ / total_time_; }

  void AddState(StateHash& hash) const;

 private:
  float time_unit_;
  Vector3 start_, destination_, direction_;
  bool is_enroute_ = false;
  float total_time_ = 0;
  float time_ = 0;
  float percent_complete_ = 0;
};

/// Removes the next waypoint from a list, where it is the last element, and returns it.
Vector3 TakeNextWaypoint(std::vector<Vector3>& waypoints);

}  // namespace Vantor
