#pragma once

#include "entities/component_base.h"
#include "game/event_observers.h"
#include "platform/animation/animator.h"

namespace Vantor {

/// Controls the animator of an entity's model. This base class is used for objects, which only
/// actions and scripts animate.
class AnimationComponentBase : public CustomComponent<AnimationComponentBase> {
 public:
  /// Must be called right after the component is attached.
  virtual void Initialize(const Ref<Animator>& animator);
  /// Called once a frame.
  virtual void Update(float dt) { static_cast<void>(dt); }

  const Ref<Animator>& GetAnimator() const { return animator_; }
  /// A disabled animator stands still.
  bool IsEnabled() const { return animator_ && animator_->IsEnabled(); }
  void SetEnabled(bool is_enabled);

 protected:
  void OnDetached(Entity& entity) override;

  Ref<Animator> animator_;
  EventObservers events_;
};

}  // namespace Vantor
