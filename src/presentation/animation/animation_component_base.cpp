/*
 * Holds the animator from `Initialize` until `OnDetached`, and stops it when the battle's end
 * sequence completes. Detaching also clears the observers, whose callbacks capture the component.
 */
#include "presentation/animation/animation_component_base.h"

namespace Vantor {

void AnimationComponentBase::Initialize(const Ref<Animator>& animator) {
  animator_ = animator;
  SetEnabled(true);
  events_.OnClient(EventId::BattleEndSequenceCompleted, [this] { SetEnabled(false); });
}

void AnimationComponentBase::SetEnabled(bool is_enabled) {
  if (animator_) animator_->SetEnabled(is_enabled);
}

void AnimationComponentBase::OnDetached(Entity&) {
  events_.Clear();
  animator_ = nullptr;
}

}  // namespace Vantor
