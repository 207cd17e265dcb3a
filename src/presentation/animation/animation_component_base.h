#pragma once

#include "entities/component_base.h"
#include "game/event_observers.h"
#include "platform/animation/animator.h"

namespace Vantor {

/// The animator of an entity's model. By itself it is for objects, which only actions and scripts
/// move.
class AnimationComponentBase : public CustomComponent<AnimationComponentBase> {
 public:
  /// Right after attaching it.
  virtual void Initialize(const Ref<Animator>& animator);
  /// Once a frame.
  virtual void Update(float dt) { static_cast<void>(dt); }

  const Ref<Animator>& GetAnimator() const { return animator_; }
  /// A disabled one stands still.
  bool IsEnabled() const { return animator_ && animator_->IsEnabled(); }
  void SetEnabled(bool is_enabled);

 protected:
  void OnDetached(Entity& entity) override;

  Ref<Animator> animator_;
  EventObservers events_;
};

}  // namespace Vantor
