/*
 * Moves a projectile step by step along a straight line, an arc, or an ellipse that leads back to
 * its start. A `ProjectileCourse` holds the planned ends and times, and `ProjectileMovement` holds
 * the progress along the path. Each call of `UpdatePosition` returns the new position, the
 * direction, and whether the projectile has hit and has ended its flight. The straight path
 * continues from the position passed in, so the caller must pass the previous step's result. The
 * curved paths are computed from the elapsed time.
 */
#include "combat/projectiles/projectile_movement.h"

#include <algorithm>
#include <cmath>

#include "combat/projectiles/projectile_info.h"
#include "entities/state_hash.h"
#include "game/game_utils.h"
#include "platform/math/numbers.h"
#include "platform/math/quaternion.h"
#include "platform/math/trigonometry.h"

namespace Vantor {

void ProjectileCourse::Begin(const ProjectileInfo& info, const Vector3& start, const Vector3& end) {
  StartPosition = start;
  EndPosition = end;
  Direction = Normalized(end - start);
  Speed = info.ProjectileSpeed;
  // For 30 units at a speed of 20, this is 1.5 seconds; a hit delay of 0.2 makes the lifetime 1.7.
  MovementTime = Speed > 0 ? Length(end - start) / Speed : 0;
  LifeTime = MovementTime + info.HitDelay;
  Age = 0;
}

void ProjectileCourse::AddState(StateHash& hash) const {
  hash.Add(StartPosition, EndPosition, Direction, Speed, MovementTime, LifeTime, Age);
}

Vector3 ProjectileCourse::ShortenStart(const ProjectileInfo& info, const Vector3& start,
                                       const Vector3& end) {
  if (info.ProjectileLength <= 0) return start;
  const Vector3 direction = Normalized(end - start);
  const Vector3 ahead = start + direction * info.ProjectileLength;
  // Never starts beyond the end. With a length of 2 and an end 1.5 away, `ahead` is 0.5 too far,
  // the dot product is negative, and the end is returned.
  return Dot(direction, end - ahead) < 0 ? end : ahead;
}

ProjectileMovement::ProjectileMovement(const ProjectileInfo& info, bool is_view) {
  // No path is chosen here, so `UpdatePosition` falls through to its last line and reports hit and
  // end together.
  if (info.ProjectileSpeed <= 0) return;
  is_view_ = is_resting_ = is_view;
  switch (info.MovementType) {
    case ProjectileMovementType::Linear:
      path_.emplace<Linear>();
      break;
    case ProjectileMovementType::Arc:
    case ProjectileMovementType::TargetArc:
      path_ = Arc{info.ArcHeight};
      break;
    case ProjectileMovementType::Ellipsoid:
      path_ = Ellipse{};
      break;
  }
}

ProjectileMovement::Step ProjectileMovement::UpdatePosition(const Vector3& position,
                                                            const ProjectileCourse& course,
                                                            const Aim& aim, float dt) {
  // The view shows the projectile at its start for one step. The `dt` of this step isn't counted.
  if (std::exchange(is_resting_, false)) return {position, course.Direction};
  if (std::holds_alternative<Linear>(path_)) return FlyStraight(position, course, aim, dt);

  // The view's time is rounded to milliseconds, so that it stays in sync with the simulation's.
  age_ += is_view_ ? static_cast<float>(Numbers::RoundHalfEven(dt * GameUtils::S_TO_MS)) *
                         GameUtils::MS_TO_S
                   : dt;
  if (auto* arc = std::get_if<Arc>(&path_)) return FlyArc(*arc, position, course);
  if (auto* ellipse = std::get_if<Ellipse>(&path_)) {
    return FlyEllipse(*ellipse, position, course, aim);
  }
  return {position, course.Direction, true, true};
}

ProjectileMovement::Step ProjectileMovement::FlyStraight(const Vector3& position,
                                                         const ProjectileCourse& course,
                                                         const Aim& aim, float dt) {
  // With a valid aim the direction is renewed at each step, which lets the projectile follow a
  // moving target.
  const Vector3 direction = aim.IsValid ? Normalized(aim.Position - position) : course.Direction;
  const Vector3 next = position + direction * course.Speed * dt;
  // Arrival is measured against `aim.Position` even if `aim.IsValid` is false, so the position
  // must be set in both cases.
  const Vector3 rest = aim.Position - next;
  // A direction of length 0 also counts as arrived; otherwise the projectile would never arrive.
  const bool has_arrived = Dot(rest, rest) < HIT_DIST_SQR_THRESHOLD || Dot(direction, rest) <= 0;
  // Hides an overshoot: if 1.5 units are left and the step is 2, the projectile is put on the aim,
  // not 0.5 behind it.
  return {has_arrived ? aim.Position : next, direction, has_arrived, has_arrived};
}

ProjectileMovement::Step ProjectileMovement::FlyArc(Arc& arc, const Vector3& position,
                                                    const ProjectileCourse& course) const {
  // The height and the end come from the course of the first step, even if `course` changes later.
  if (!arc.First) arc.First = course;
  const Vector3& start = arc.First->StartPosition;
  const Vector3& end = arc.First->EndPosition;
  const float t = GetProgress(course.MovementTime);
  Vector3 next = Lerp(course.StartPosition, end, t);
  const Vector3 direction =
      next == position ? course.StartPosition - course.EndPosition : next - position;

  // Computes the parabola through start and end. `apex` is its height above the end. A vertical
  // flight has no parabola.
  if (Length(Vector2{start.X - end.X, start.Z - end.Z}) > ZERO_LENGTH) {
    const float drop = start.Y - end.Y;
    const float apex = std::abs(drop) + arc.Height;
    // Chosen so that the highest point is `apex` above the end. From height 5 to 1 with an `Arc`
    // height of 2, `drop` is 4, `apex` is 6 and `bulge` about 14.9, so the flight peaks at 7.
    // `std::max` keeps a negative height from making the root invalid.
    const float bulge = 2 * apex - drop + 2 * std::sqrt(std::max(apex * (apex - drop), 0.0F));
    next.Y = start.Y + bulge * t * (1 - t) - drop * t;
  }
  return {next, direction, t >= 1, t >= 1};
}

ProjectileMovement::Step ProjectileMovement::FlyEllipse(Ellipse& ellipse, const Vector3& position,
                                                        const ProjectileCourse& course,
                                                        const Aim& aim) const {
  // Twice the movement time, because the way back takes as long as the way out. The aim is reached
  // at 0.5.
  float t = GetProgress(2 * course.MovementTime);
  const bool has_hit = t >= 0.5F && !std::exchange(ellipse.HasHit, true);
  // Puts the hit exactly on the aim, even if the step led to 0.6. The end of the flight is thus
  // reported in a later step than the hit.
  if (has_hit) t = 0.5F;

  const Vector3 half_way = (aim.Position - course.StartPosition) / 2;
  const Vector3 side = Cross(-Normalized(half_way), Vector3::Up());
  const float angle = 2 * t * PI;
  // At t = 0 and 1 this is the start, at 0.5 the aim, and at 0.25 the middle between them, shifted
  // sideways by the full `ELLIPSE_WIDTH`.
  const Vector3 next =
      course.StartPosition + half_way * (1 - Cos(angle)) + side * (Sin(angle) * ELLIPSE_WIDTH);
  return {next, next - position, has_hit, t >= 1};
}

float ProjectileMovement::GetProgress(float duration) const {
  // Without a duration the flight counts as complete, which also avoids a division by 0.
  return duration > 0 ? std::clamp(age_ / duration, 0.0F, 1.0F) : 1;
}

void ProjectileMovement::AddState(StateHash& hash) const {
  // `is_view_` and `is_resting_` aren't added, as the constructor sets them to true only for the
  // view.
  hash.Add(path_.index(), age_);
  if (const auto* arc = std::get_if<Arc>(&path_)) hash.Add(arc->First);
  if (const auto* ellipse = std::get_if<Ellipse>(&path_)) hash.Add(ellipse->HasHit);
}

}  // namespace Vantor
