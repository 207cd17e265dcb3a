#pragma once

#include "presentation/animation/animation_component_base.h"

namespace Vantor {

class AnimationEventObject;

/// Tells a character's animator of damage, death, abilities and interactions, and sends events for
/// the character's steps. Mechoids and ships need no more; people and walkers have derived classes.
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

  /// Called in every frame, also for dead characters.
  virtual void PreProcess(float dt) { static_cast<void>(dt); }
  /// Updates stance, movement and aim of living characters.
  virtual void UpdatePose(float dt) { static_cast<void>(dt); }
  /// Returns the first state that applies, and may set the parameters that belong to it.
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
  /// Seconds. Characters that die at the battle's end, without an event, fall one after the other.
  float death_delay_ = 0;
  Ref<AnimationEventObject> clip_events_;
};

}  // namespace Vantor
