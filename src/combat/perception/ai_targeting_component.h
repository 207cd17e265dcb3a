#pragma once

#include <cstdint>

#include "entities/system.h"
#include "platform/math/vector.h"

namespace Vantor {

/// The target of an AI character, and the point at which the character aims. The character
/// sometimes misses on purpose, by aiming above the target's head.
class AITargetingComponent final : public CustomComponent<AITargetingComponent> {
 public:
  /// Null if there is no target or it was destroyed.
  Entity* GetFocusTarget() const { return focus_target_.Get(); }
  /// Changes the target. If it is a new one, the character stops aiming at the old one.
  void SetFocusTarget(Entity* target);

  // These two functions make the character aim at its target. They do nothing if there is no target
  // or, without `is_force_update`, if the target is already tracked in the same way.

  /// The character turns to the target immediately, and doesn't miss on purpose.
  void PerfectTrackTarget(bool is_headshot);
  /// The character turns toward the target over several steps. Whether the character aims to hit or
  /// to miss is decided at random. `is_force_update`: whether to decide this again if the target is
  /// already tracked.
  void TryTrackTarget(bool is_force_update);
  void StopTracking();

  bool IsTracking() const { return level_ != TrackingLevel::None; }
  /// The point at which the character aims, relative to the target's position.
  const Vector3& GetAimOffset() const { return aim_offset_; }

  /// Runs one simulation step: clears a target that is dead or benched, and turns the character's
  /// aim toward a tracked one. `dt` is in milliseconds.
  void Update(uint32_t dt);

 private:
  enum class TrackingLevel { None, Imperfect, PerfectBodyShot, PerfectHeadShot };

  void AddState(StateHash& hash) const override;
  void OnAttached(Entity& entity) override;
  void OnDetached(Entity& entity) override;

  /// Whether there is a target, and both the target and this character have a location.
  bool CanTrack() const;
  Vector3 GetWayToTarget() const;
  void AimAtLimb(bool is_head);
  void AimPastHead();
  void LookAtTarget(uint32_t dt);

  EntityHandle focus_target_;
  TrackingLevel level_ = TrackingLevel::None;
  Vector3 aim_offset_;
  /// Degrees per second.
  float aim_speed_ = 0;
};

class AITargetingSystem final : public SimSystem {
 public:
  AITargetingSystem() : SimSystem(SystemId::AITargeting) {}

 private:
  void OnSystemSimTime(uint32_t dt, Entity& entity) override {
    if (auto* targeting = entity.Get<AITargetingComponent>()) targeting->Update(dt);
  }
};

}  // namespace Vantor
