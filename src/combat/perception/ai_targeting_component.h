#pragma once

#include <cstdint>

#include "entities/system.h"
#include "platform/math/vector.h"

namespace Vantor {

/// An AI character's target, and the point on it that it aims at. Whether its shots will hit is
/// rolled when it takes aim: for a miss it aims above the head.
class AITargetingComponent final : public CustomComponent<AITargetingComponent> {
 public:
  /// Null without a target, and once that was destroyed.
  Entity* GetFocusTarget() const { return focus_target_.Get(); }
  /// Another one ends the tracking.
  void SetFocusTarget(Entity* target);

  // Nothing happens without a target, or if it is tracked in that way already.

  /// Never misses, and the look snaps there at once.
  void PerfectTrackTarget(bool is_headshot);
  /// Hits as often as the weapon's hit rate says; the look turns there in the next steps. With
  /// `is_force_update` it rolls again.
  void TryTrackTarget(bool is_force_update);
  void StopTracking();

  bool IsTracking() const { return level_ != TrackingLevel::None; }
  /// From the target's position.
  const Vector3& GetAimOffset() const { return aim_offset_; }

  /// One step, in milliseconds: drops a target that is dead or benched, and turns the look.
  void Update(uint32_t dt);

 private:
  enum class TrackingLevel { None, Imperfect, PerfectBodyShot, PerfectHeadShot };

  void AddState(StateHash& hash) const override;
  void OnAttached(Entity& entity) override;
  void OnDetached(Entity& entity) override;

  /// Whether there is a target, and both have a place.
  bool CanTrack() const;
  Vector3 GetWayToTarget() const;
  void AimAtLimb(bool is_head);
  void AimPastHead();
  void LookAtTarget(uint32_t dt);

  EntityHandle focus_target_;
  TrackingLevel level_ = TrackingLevel::None;
  Vector3 aim_offset_;
  /// Degrees a second.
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
