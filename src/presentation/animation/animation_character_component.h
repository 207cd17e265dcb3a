#pragma once

#include "presentation/animation/animation_component_base.h"

namespace Vantor {

class AnimationEventObject;

/// Tells a character's animator when it dies, uses its ability or works at something, and tells the
/// game of its steps. That is all for machines and ships; those with legs and arms derive from it.
class AnimationCharacterComponent : public AnimationComponentBase {
 public:
  void Initialize(const Ref<Animator>& animator) override;
  void Update(float dt) final;
  void Deflect();

 protected:
  enum class AnimationState {
    Ranged,
    Ability,
    Interaction,
    MeleeAttack,
    MeleeDefense,
    StatusEffect
  };

  /// In every frame, also of the dead.
  virtual void PreProcess(float dt) { static_cast<void>(dt); }
  /// How the living stand, move and aim.
  virtual void UpdatePose(float dt) { static_cast<void>(dt); }
  /// The first that applies. It may set what goes with that.
  virtual AnimationState ChooseState();
  void OnDetached(Entity& entity) override;

  AnimationState GetCurrentState() const { return current_state_; }

 private:
  void EnterState(AnimationState state);
  void ResetStateTriggers();
  /// True while the character is dead.
  bool ProcessDeath(float dt);
  void Kill();

  AnimationState current_state_ = AnimationState::Ranged;
  bool has_played_death_animation_ = false;
  /// Seconds. Those who die with the battle's end, of which no event tells, fall one after the
  /// other.
  float death_delay_ = 0;
  Ref<AnimationEventObject> clip_events_;
};

}  // namespace Vantor
