#pragma once

#include "entities/system.h"
#include "game/event_observers.h"

namespace Vantor {

/// Steps the animation components.
class AnimationSystem final : public ViewSystem {
 public:
  AnimationSystem();

 private:
  void OnSystemViewFrameTime(float dt, Entity& entity) override;

  EventObservers events_;
};

/// Gives an entity the animation component for its kind, if its model has an animator.
class AnimationEntityFactory {
 public:
  /// The entity must already have its other view components.
  static void AddCharacterAnimation(Entity& entity);
  static void AddDynamicObjectAnimation(Entity& entity);
};

}  // namespace Vantor
