/*
 * Translates a character's simulated state and the client's events into triggers and parameters of
 * its animator. In a frame, `Update` first handles death, which suppresses all that follows, then
 * the pose, and then the state that `ChooseState` returns; a trigger is set just when that state
 * changes. Death arrives either as an event or by polling in `ProcessDeath`, and
 * `has_played_death_animation_` makes sure that `Kill` acts once for both.
 */
#include "presentation/animation/animation_character_component.h"

#include "combat/abilities/ability_sim_component.h"
#include "core/host/view.h"
#include "core/utils/sim_rand.h"
#include "entities/zones/interactables.h"
#include "entities/zones/interaction.h"
#include "game/payloads/combat_payloads.h"
#include "presentation/animation/animation_event_object.h"
#include "presentation/animation/animation_parameters.h"
#include "teams/character_utils.h"

namespace Vantor {
namespace {

constexpr float kMaxDeathDelay = 0.3F;

/// In the order of `AnimationState`, followed by triggers that belong to no state.
constexpr std::string_view kStateTriggers[] = {
    AnimationParameters::TO_RANGED,        AnimationParameters::TO_ABILITY,
    AnimationParameters::TO_INTERACT,      AnimationParameters::TO_MELEE_ATTACK,
    AnimationParameters::TO_MELEE_DEFENSE, AnimationParameters::TO_STATUS_EFFECT,
    AnimationParameters::RELEASE_INTERACT, AnimationParameters::DEAD};

ViewRand& GetViewRandom() { return Service::GetView().GetViewRand(); }

}  // namespace

void AnimationCharacterComponent::Initialize(const Ref<Animator>& animator) {
  AnimationComponentBase::Initialize(animator);
  Entity* self = GetAttachedEntity();
  // With 0, `ProcessDeath` starts the animation in the first frame in which it sees the death.
  death_delay_ =
      CharacterUtils::IsPlayer(*self) ? 0 : GetViewRandom().RangeFloat(0, kMaxDeathDelay);
  // The listener holds a plain pointer to the entity, so `OnDetached` must destroy this object.
  clip_events_ = animator->GetObject()->Add<AnimationEventObject>([self](const std::string& name) {
    if (name == "Lfoot" || name == "Rfoot") SendClientEvent(EventId::FootHitGround, *self);
  });
  // Events concern any entity, hence the comparison. This path doesn't wait for `death_delay_`.
  events_.OnClient(EventId::CharacterDeathTriggered, [this](const Entity& dead) {
    if (&dead == GetAttachedEntity()) Kill();
  });
  events_.OnClient(EventId::EntityDamaged, [this](const EntityDamagedEventInfo& hit) {
    if (hit.Attacked == GetAttachedEntity() && hit.DamageDealt > 0) {
      animator_->SetTrigger(AnimationParameters::HURT);
    }
  });
  // Leaves the state at once. If a new interaction began before the next `Update`, the state would
  // otherwise seem unchanged and its trigger would not be set again.
  events_.OnClient(EventId::InteractionReset, [this](const InteractionEventInfo& info) {
    if (info.Entity == GetAttachedEntity() && current_state_ == AnimationState::Interaction) {
      EnterState(AnimationState::Ranged);
    }
  });
}

// The base class comes last because it drops the animator. `death_delay_` needs no reset, since
// `Initialize` draws it again.
void AnimationCharacterComponent::OnDetached(Entity& entity) {
  Pellix::Destroy(clip_events_);
  current_state_ = AnimationState::Ranged;
  has_played_death_animation_ = false;
  AnimationComponentBase::OnDetached(entity);
}

void AnimationCharacterComponent::Update(float dt) {
  if (!animator_) return;
  PreProcess(dt);
  if (ProcessDeath(dt)) return;
  UpdatePose(dt);
  if (const AnimationState state = ChooseState(); state != current_state_) EnterState(state);
}

// An active ability takes precedence over an interaction, which counts just during its activation.
AnimationCharacterComponent::AnimationState AnimationCharacterComponent::ChooseState() {
  const auto* ability = GetAttachedEntity()->Get<AbilitySimComponent>();
  if (ability && ability->IsActive()) return AnimationState::Ability;
  const auto* interactable = GetAttachedEntity()->Get<InteractableSimComponent>();
  const Interaction* interaction = interactable ? interactable->GetCurrent() : nullptr;
  return interaction && interaction->IsInActivation() ? AnimationState::Interaction
                                                      : AnimationState::Ranged;
}

void AnimationCharacterComponent::EnterState(AnimationState state) {
  current_state_ = state;
  // An animator keeps a trigger until a transition uses it, so one left from an earlier state
  // could still fire later.
  ResetStateTriggers();
  animator_->SetTrigger(kStateTriggers[static_cast<size_t>(state)]);
}

void AnimationCharacterComponent::ResetStateTriggers() {
  for (const std::string_view trigger : kStateTriggers) animator_->ResetTrigger(trigger);
}

bool AnimationCharacterComponent::ProcessDeath(float dt) {
  if (!CharacterUtils::IsCharacterDead(*GetAttachedEntity())) {
    // A character that is revived gets up.
    if (std::exchange(has_played_death_animation_, false)) EnterState(AnimationState::Ranged);
    return false;
  }
  // A delay of 0.25 with frames of 0.1 seconds falls to 0.15, 0.05 and -0.05, so the character
  // falls in the third frame. The delay isn't drawn again after a revival.
  if (!has_played_death_animation_) death_delay_ -= dt;
  if (death_delay_ <= 0) Kill();
  return true;
}

void AnimationCharacterComponent::Kill() {
  // The order matters: without an animator the flag stays false, so the death isn't marked as
  // played.
  if (!animator_ || std::exchange(has_played_death_animation_, true)) return;
  ResetStateTriggers();
  animator_->SetInteger(AnimationParameters::DEATH_STATE, GetViewRandom().RangeInt(0, 100));
  animator_->SetTrigger(AnimationParameters::DEAD);
  SendClientEvent(EventId::DeathAnimationTriggered, *GetAttachedEntity());
}

void AnimationCharacterComponent::Deflect() {
  if (!animator_) return;
  // Set before the trigger, so that the transition finds the new variant.
  animator_->SetInteger(AnimationParameters::COMBAT_SWIPE, GetViewRandom().RangeInt(1, 4));
  animator_->SetTrigger(AnimationParameters::DEFLECT);
}

}  // namespace Vantor
