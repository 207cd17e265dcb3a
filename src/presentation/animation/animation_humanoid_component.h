#pragma once

#include <optional>

#include "presentation/animation/animation_character_component.h"

namespace Vantor {

/// Animates a person, who runs, stops, crouches, aims, leaps, and can be stunned.
class AnimationHumanoidComponent final : public AnimationCharacterComponent {
 private:
  /// State between frames. Times are seconds, angles degrees.
  struct Stride {
    bool IsTransitioningToStop = false;
    float PostStopTimer = 0;
    bool IsInStopRange = true;
    /// Where the character last stopped.
    std::optional<Vector3> LastSpot;
    bool HasTriggered180Turn = false;
    float RunTypeBlend = 0;
    Vector3 PreviousDestinationFacing = Vector3::Forward();
    /// Where the feet point; they follow the aim in steps.
    float AimFacingAngle = 0;
    float Rotate45Timer = 0;
  };

  void PreProcess(float dt) override;
  void UpdatePose(float dt) override;
  AnimationState ChooseState() override;
  void OnDetached(Entity& entity) override;

  void UpdateCoverState(const Entity& entity);
  void UpdateFacing(const Entity& entity);
  void UpdateRotateAngle(const Entity& entity);
  void UpdateRun(const Entity& entity, float dt);
  void UpdateAiming(const Entity& entity, float dt);
  /// Turns the feet if the heading is too far to the side, and returns the remaining angle.
  float FollowWithFeet(float heading);
  void Approach(std::string_view parameter, float target, float step);

  Stride stride_;
};

}  // namespace Vantor
