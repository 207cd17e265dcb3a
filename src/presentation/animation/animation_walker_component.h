#pragma once

#include "presentation/animation/animation_character_component.h"

namespace Vantor {

/// Animates a machine on legs, which turns its body in steps, and its head and gun to where it
/// aims, and shows its damage.
class AnimationWalkerComponent final : public AnimationCharacterComponent {
 public:
  void Initialize(const Ref<Animator>& animator) override;

 private:
  void PreProcess(float dt) override;
  void UpdatePose(float dt) override;

  void UpdateFacing(const Entity& entity);
  void UpdateAiming(const Entity& entity, float dt);

  /// The speed of the head, in degrees a second.
  float aim_speed_ = 0;
  Vector3 last_destination_facing_;
};

}  // namespace Vantor
