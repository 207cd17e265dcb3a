#pragma once

#include "presentation/animation/animation_character_component.h"

namespace Vantor {

/// Animates a machine on legs: its body turns in steps, its head and gun follow its aim, and its
/// damage is visible.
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
