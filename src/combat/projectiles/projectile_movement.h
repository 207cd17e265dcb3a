#pragma once

#include <optional>
#include <variant>

#include "core/vantor.h"
#include "platform/math/vector.h"

namespace Pellix {
class StateHash;
}

namespace Vantor {

struct ProjectileInfo;

/// Start, end and timing of a projectile's flight. Times are seconds.
struct ProjectileCourse {
  /// Restarts with the age 0.
  void Begin(const ProjectileInfo& info, const Vector3& start, const Vector3& end);
  void AddState(StateHash& hash) const;

  /// So that a long projectile does not stick out behind the muzzle; never beyond `end`.
  static Vector3 ShortenStart(const ProjectileInfo& info, const Vector3& start, const Vector3& end);

  Vector3 StartPosition;
  /// Moves with a target that is followed.
  Vector3 EndPosition;
  /// From the start to where the end was then, of length 1.
  Vector3 Direction;
  float Speed = 0;
  /// For the straight distance.
  float MovementTime = 0;
  /// Until the hit is due.
  float LifeTime = 0;
  float Age = 0;
};

/// The path of one projectile, the same in the simulation and on the screen. Keeps its own clock
/// and computed values, also when the course is restarted.
class ProjectileMovement {
 public:
  /// Square of the distance at which a straight shot has arrived.
  static constexpr float HIT_DIST_SQR_THRESHOLD = 0.8F;
  /// How far a boomerang swings aside.
  static constexpr float ELLIPSE_WIDTH = 1;

  /// A projectile has arrived at once.
  ProjectileMovement() = default;
  /// The same for one without a speed. That of a view rests in its first frame.
  ProjectileMovement(const ProjectileInfo& info, bool is_view);

  struct Aim {
    Vector3 Position;
    /// False keeps a straight shot from turning toward it.
    bool IsValid = true;
  };
  struct Step {
    Vector3 Position;
    /// Of any length.
    Vector3 Direction;
    /// True only in the step in which it reaches its target.
    bool HasHit = false;
    bool IsOver = false;
  };
  /// `dt` is in seconds.
  Step UpdatePosition(const Vector3& position, const ProjectileCourse& course, const Aim& aim,
                      float dt);

  void AddState(StateHash& hash) const;

 private:
  struct Linear {};
  /// A parabola to where the end was at its first step.
  struct Arc {
    float Height = 0;
    std::optional<ProjectileCourse> First = {};
  };
  /// Out to the aim and back, the two ways on opposite sides.
  struct Ellipse {
    bool HasHit = false;
  };

  static Step FlyStraight(const Vector3& position, const ProjectileCourse& course, const Aim& aim,
                          float dt);
  Step FlyArc(Arc& arc, const Vector3& position, const ProjectileCourse& course) const;
  Step FlyEllipse(Ellipse& ellipse, const Vector3& position, const ProjectileCourse& course,
                  const Aim& aim) const;
  /// How much of `duration` has passed, from 0 to 1.
  float GetProgress(float duration) const;

  std::variant<std::monostate, Linear, Arc, Ellipse> path_;
  float age_ = 0;
  bool is_view_ = false;
  bool is_resting_ = false;
};

}  // namespace Vantor
