/*
 * Simulates a critically damped spring in small steps of time. Changing the anchor or the position
 * wakes it, `Move` advances it, and it goes back to sleep once it rests on the anchor. The
 * strength only matters through `frequency_`, which `SetSpring` derives from it.
 */
#include "camera_input/damped_spring.h"

#include <algorithm>
#include <cmath>
#include <iterator>

#include "core/logging/debug.h"
#include "core/utils/math_utils.h"
#include "platform/math/numbers.h"

namespace Pellix {
namespace {

constexpr SpringStrength kSprings[] = {{150, 20},   {10, 120},    {2, 140},   {1, 180},
                                       {0.9F, 200}, {0.75F, 225}, {0.6F, 250}};
// The table is indexed by the enum's value, so a new method before `Immediate` needs an entry at
// the same place.
static_assert(std::size(kSprings) == static_cast<size_t>(EasingMethod::Immediate));

/// The longest step, in radians of the spring's oscillation. From 0.83 on, the oscillation would
/// grow without bound.
constexpr float kLongestStep = 0.8F;

}  // namespace

void DampedSpring::SetSpring(SpringStrength strength) {
  if (strength.Mass <= 0) throw Exception("Spring mass must be positive");
  strength_ = strength;
  frequency_ = std::sqrt(strength.K / strength.Mass);
}

void DampedSpring::SetEasingMethod(EasingMethod method) {
  if (const auto index = static_cast<size_t>(method); index < std::size(kSprings)) {
    SetSpring(kSprings[index]);
  } else {
    Debug::LogWarningFormat("Unsupported easing method to set spring: {0}", method);
  }
}

void DampedSpring::SetAnchor(const Vector3& anchor) {
  anchor_ = anchor;
  is_moving_ = true;
}

void DampedSpring::SetPosition(const Vector3& position) {
  position_ = position;
  is_moving_ = true;
}

void DampedSpring::Place(const Vector3& point) {
  SetAnchor(point);
  SetPosition(point);
}

void DampedSpring::GoTo(const Vector3& point, EasingMethod method) {
  // Returns before `SetEasingMethod`, which would warn, and so keeps the spring's previous
  // strength.
  if (method == EasingMethod::Immediate) return Place(point);
  SetEasingMethod(method);
  SetAnchor(point);
}

void DampedSpring::StopMoving() {
  anchor_ = position_;
  velocity_ = {};
  is_moving_ = false;
}

void DampedSpring::Move(float dt) {
  // `Plaid` has a frequency of about 20.4, so 0.05 seconds are 1.02 radians and get split into two
  // steps of 0.025 seconds.
  const int steps = std::max(1, Numbers::ToInt32(std::ceil(dt * frequency_ / kLongestStep)));
  for (int step = 0; step < steps && is_moving_; step++) Step(dt / static_cast<float>(steps));
}

void DampedSpring::Step(float dt) {
  const Vector3 way = anchor_ - position_;
  velocity_ +=
      (way * (frequency_ * frequency_) - velocity_ * (2 * frequency_) + AdditionalForce) * dt;
  if (Length(velocity_) > SpeedLimit) velocity_ = Normalized(velocity_) * SpeedLimit;

  // Both must be near 0: a spring that rushes through its anchor is not at rest, nor is one just
  // released far from it.
  if (MathUtils::IsZero(Dot(velocity_, velocity_)) && MathUtils::IsZero(Dot(way, way))) {
    // Must come before `StopMoving`, which would otherwise move the anchor to the not quite exact
    // position.
    position_ = anchor_;
    StopMoving();
  } else {
    position_ += velocity_ * dt;
  }
}

}  // namespace Pellix
