#pragma once

#include <cstdint>

#include "combat/health/incapacitated_component.h"
#include "core/vantor.h"
#include "entities/entity.h"
#include "entities/system_id.h"
#include "platform/scenes/scene_object.h"

namespace Vantor {

class ModelLocatorComponent;
class VFXAttachmentComponent;

/// Functions on entities, mainly for code outside of combat, such as scripts and screens. If an
/// entity lacks the necessary component, most of them return false or null, or do nothing.
class EntityUtils {
 public:
  /// Returns null if there is no entity with this id in the current simulation's battle.
  static Entity* GetEntity(InstanceId id);
  /// Returns the entity to which the scene object belongs; null if it belongs to none.
  static Entity* GetEntity(const Ref<SceneObject>& object);
  static InstanceId GetInstanceId(const Entity* entity) {
    return entity ? entity->GetInstanceId() : InstanceId();
  }
  static bool IsBattleEntity(const Entity* entity) { return GetEntity(GetInstanceId(entity)); }
  /// Goes from the entity to its spawner, then to the spawner's spawner and so on. Returns the last
  /// one; null if any entity of this chain was removed from the battle.
  static Entity* TraceRootSourceEntity(Entity* entity);

  /// The entity's model; null if it has none, or if it isn't loaded yet.
  static Ref<SceneObject> GetEntitySceneObject(const Entity& entity);
  static ModelLocatorComponent* GetEntityLocators(const Entity& entity);
  /// Returns the component for visual effects, and attaches it first if necessary.
  template <class T = VFXAttachmentComponent>
  static T& GetOrAddVFXAttachmentComponent(Entity& entity) {
    return entity.GetOrAttach<T>();
  }

  // These functions add an entity to a system, or remove it from there. They do nothing if there is
  // no such system.

  static void AddToSimSystem(SystemId id, Entity& entity);
  static void RemoveFromSimSystem(SystemId id, Entity& entity);
  static void AddToViewSystem(SystemId id, Entity& entity);
  static void RemoveFromViewSystem(SystemId id, Entity& entity);
  static void AddToTrueSystem(SystemId id, Entity& entity);
  static void RemoveFromTrueSystem(SystemId id, Entity& entity);

  /// Restores full health, even if the entity is dead.
  static void ReviveEntity(Entity* entity);

  static bool IsInteractableAvailable(const Entity& entity);
  static bool IsInMelee(const Entity& entity);
  static bool IsInCover(const Entity& entity);
  static bool IsOnStandingCoverNode(const Entity& entity);
  static bool CanUseCover(const Entity& entity);
  static bool IsAttacking(const Entity& entity);
  static bool IsInIdleMode(const Entity& entity);
  static bool IsInReadyMode(const Entity& entity);
  static bool IsInDeflectMode(const Entity& entity);
  static bool IsMoving(const Entity& entity);
  /// Whether the entity's visible model is moving.
  static bool IsEntityMoving(const Entity& entity);

  // These functions query, disable and re-enable a capability of an entity. The template parameter
  // is the capability's component, such as `WeaponSimComponent` for firing or `LookSimComponent`
  // for aiming. Each `Disable` must be undone by one `Enable`.

  template <class T>
  static bool IsEnabled(const Entity& entity) {
    return entity.Is(&T::IsEnabled);
  }
  template <class T>
  static void Enable(Entity& entity) {
    if (T* component = entity.Get<T>()) component->UnhookToEnable();
  }
  template <class T>
  static void Disable(Entity& entity) {
    if (T* component = entity.Get<T>()) component->HookToDisable();
  }

  /// Like `Disable` and `Enable`, but the state can be queried by `IsIncapacitated`.
  template <class T>
  static void Incapacitate(Entity& entity, bool should_set) {
    if (auto* incapacitated = entity.Get<IncapacitatedComponent>()) {
      incapacitated->SetIncapacitate(GetCapability<T>(), should_set);
    }
  }
  template <class T>
  static bool IsIncapacitated(const Entity& entity) {
    return entity.Is(&IncapacitatedComponent::IsIncapacitated, GetCapability<T>());
  }
};

}  // namespace Vantor
