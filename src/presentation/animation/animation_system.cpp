#include "presentation/animation/animation_system.h"

#include "combat/entity_utils.h"
#include "combat/projectiles/projectile_protection.h"
#include "entities/characters/character_component.h"
#include "presentation/animation/animation_humanoid_component.h"
#include "presentation/animation/animation_walker_component.h"

namespace Vantor {

template <class T>
static void AttachAnimation(Entity& entity) {
  const Ref<Animator> animator = EntityUtils::GetEntitySceneObject(entity)->Get<Animator>();
  if (animator) entity.Attach<T>().Initialize(animator);
}

AnimationSystem::AnimationSystem() : ViewSystem(SystemId::Animation) {
  events_.OnClient(EventId::ProjectileDeflectedView, [](const ProjectileProtectionEventData& data) {
    auto* animation = data.Owner ? data.Owner->Get<AnimationCharacterComponent>() : nullptr;
    if (animation) animation->Deflect();
  });
}

void AnimationSystem::OnSystemViewFrameTime(float dt, Entity& entity) {
  if (auto* animation = entity.Get<AnimationComponentBase>()) animation->Update(dt);
}

void AnimationEntityFactory::AddCharacterAnimation(Entity& entity) {
  switch (entity.Get<CharacterComponent>()->CharacterType) {
    case CharacterType::Humanoid:
      return AttachAnimation<AnimationHumanoidComponent>(entity);
    case CharacterType::Walker:
      return AttachAnimation<AnimationWalkerComponent>(entity);
    case CharacterType::Mechoid:
    case CharacterType::Ship:
      return AttachAnimation<AnimationCharacterComponent>(entity);
  }
}

void AnimationEntityFactory::AddDynamicObjectAnimation(Entity& entity) {
  AttachAnimation<AnimationComponentBase>(entity);
}

}  // namespace Vantor
