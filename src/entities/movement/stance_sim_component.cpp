/*
 * Runs a state machine for a stance, with one timer shared by the warm-up and the deflection.
 * Update counts the timer down and moves the state on when it runs out, while the transition
 * methods switch at once and send an event. Orders pass through Command, which also counts and
 * logs those that had an effect.
 */
#include "entities/movement/stance_sim_component.h"

#include "entities/characters/character_component.h"
#include "entities/state_hash.h"
#include "game/game_utils.h"

namespace Vantor {

void StanceSimComponent::Update(float dt) {
  if (!IsWarmingUp() && !IsDeflecting()) return;
  timer_ -= dt;
  if (timer_ > 0) return;
  if (IsWarmingUp()) {
    ready_state_ = ReadyState::Ready;
  } else {
    // Passes through the warm-up with a time of 0, since only characters that can't use cover
    // deflect; Ready follows in the next update. This isn't counted as a command.
    TransitionToReady();
  }
}

bool StanceSimComponent::TransitionToReady() {
  if (IsWarmingUp() || IsReady()) return false;
  ready_state_ = ReadyState::WarmUp;
  timer_ = GetAttachedEntity()->Is(&CharacterComponent::CanUseCover) ? WARM_UP_TIME : 0;
  SendEvent(EventId::StanceTransitionToReadyStarted);
  return true;
}

bool StanceSimComponent::TransitionToIdle() {
  if (IsIdle()) return false;
  ready_state_ = ReadyState::Idle;
  SendEvent(EventId::StanceTransitionToIdleStarted);
  return true;
}

bool StanceSimComponent::TransitionToDeflect() {
  if (IsDeflecting() || GetAttachedEntity()->Is(&CharacterComponent::CanUseCover)) return false;
  ready_state_ = ReadyState::Deflect;
  timer_ = GameUtils::GetGameConstantAsFloat("KINET_CHARACTER_DEFLECT_DURATION");
  const Presence presence(*this);
  SendEvent(EventId::StanceTransitionToDeflectStarted);
  if (presence) SendEvent(EventId::CoverAbilityActivated);
  return true;
}

bool StanceSimComponent::TransitionTo(CombatOrder order) {
  if (order == CombatOrder::Ready) return TransitionToReady();
  return order == CombatOrder::Idle ? TransitionToIdle() : TransitionToDeflect();
}

void StanceSimComponent::Command(CombatOrder order) {
  // Created before the transition sends its events and tested after them, ahead of any further use
  // of the members.
  const Presence presence(*this);
  if (!IsEnabled() || !TransitionTo(order) || !presence) return;
  // The first effective Ready command logs version 1; repeating it while warming up or ready
  // changes nothing.
  orders_.Note({order, ++versions_[static_cast<size_t>(order)]});
}

void StanceSimComponent::OnDetached(Entity& entity) {
  EnableDisableComponent::OnDetached(entity);
  ready_state_ = ReadyState::Idle;
  timer_ = 0;
  versions_ = {};
  orders_ = {};
}

void StanceSimComponent::AddState(StateHash& hash) const {
  EnableDisableComponent::AddState(hash);
  hash.Add(ready_state_, timer_, GetTransitionToReadyVersion(), GetTransitionToIdleVersion(),
           GetTransitionToDeflectVersion());
}

}  // namespace Vantor
