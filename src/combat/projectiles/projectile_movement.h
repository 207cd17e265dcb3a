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
  /// Starts a new flight; sets `Age` to 0.
  void Begin(const ProjectileInfo& info, const Vector3& start, const Vector3& end);
  void AddState(StateHash& hash) const;

  /// Moves the start forward by the projectile's length, so that the projectile's rear doesn't
  /// stick out behind the muzzle. The start never lies beyond `end`.
  static Vector3 ShortenStart(const ProjectileInfo& info, const Vector3& start, const Vector3& end);

  Vector3 StartPosition;
  /// The point to which the projectile flies. It is updated if the projectile follows a moving
  /// target.
  Vector3 EndPosition;
  /// The direction from the start to the original end, with length 1; zero if both are equal.
  Vector3 Direction;
  float Speed = 0;
  /// The time that a straight flight from the start to the end takes.
  float MovementTime = 0;
  /// The minimum time from the start until the damage is dealt.
  float LifeTime = 0;
  float Age = 0;
};

/// Computes the path of a projectile, both for the simulation and for the view. Create a new object
/// for each flight, for instance after a deflection.
class ProjectileMovement {
 public:
  /// The squared distance to the end at which a projectile on a straight path counts as arrived.
  static constexpr float HIT_DIST_SQR_THRESHOLD = 0.8F;
  /// The largest distance of a boomerang's path from the straight line between start and target.
  static constexpr float ELLIPSE_WIDTH = 1;

  /// Creates a movement without a path: the projectile arrives immediately.
  ProjectileMovement() = default;
  /// If the projectile's speed in `info` is 0, the projectile arrives immediately. `is_view`:
  /// whether this is the movement of the visible projectile, which begins one frame later.
  ProjectileMovement(const ProjectileInfo& info, bool is_view);

  struct Aim {
    Vector3 Position;
    /// Whether a projectile on a straight path flies toward `Position`. If false, for instance
    /// because the target has died, the projectile keeps its original direction.
    bool IsValid = true;
  };
  struct Step {
    Vector3 Position;
    /// The direction of the flight. Its length needn't be 1.
    Vector3 Direction;
    /// True only in the step in which the projectile reaches its target.
    bool HasHit = false;
    bool IsOver = false;
  };
  /// Computes the projectile's next position. `dt` is in seconds.
  Step UpdatePosition(const Vector3& position, const ProjectileCourse& course, const Aim& aim,
                      float dt);

  void AddState(StateHash& hash) const;

 private:
  struct Linear {};
  /// A parabola to the end position that was set at the first step. Later changes of the end
  /// position are ignored.
  struct Arc {
    float Height = 0;
    std::optional<ProjectileCourse> First = {};
  };
  /// An ellipse from the start to the target and back.
  struct Ellipse {
    bool HasHit = false;
  };

  static Step FlyStraight(const Vector3& position, const ProjectileCourse& course, const Aim& aim,
                          float dt);
  Step FlyArc(Arc& arc, const Vector3& position, const ProjectileCourse& course) const;
  Step FlyEllipse(Ellipse& ellipse, const Vector3& position, const ProjectileCourse& course,
                  const Aim& aim) const;
  /// The elapsed part of `duration`, from 0 to 1.
  float GetProgress(float duration) const;

  std::variant<std::monostate, Linear, Arc, Ellipse> path_;
  float age_ = 0;
  bool is_view_ = false;
  bool is_resting_ = false;
};

}  // namespace Vantor
