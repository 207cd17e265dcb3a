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

/// Queries and actions for any entity, for scripts, screens and the rest of a battle, while the
/// rules of the fight use the components. Without the necessary component they return false or
/// null, and change nothing.
class EntityUtils {
 public:
  /// Null unless it takes part in the current simulation's battle.
  static Entity* GetEntity(InstanceId id);
  /// The entity that the object, or the nearest one above it, belongs to; null for scenery.
  static Entity* GetEntity(const Ref<SceneObject>& object);
  static InstanceId GetInstanceId(const Entity* entity) {
    return entity ? entity->GetInstanceId() : InstanceId();
  }
  static bool IsBattleEntity(const Entity* entity) { return GetEntity(GetInstanceId(entity)); }
  /// The entity at the beginning of its chain of spawners; null if that has left the battle.
  static Entity* TraceRootSourceEntity(Entity* entity);

  /// Its model; null while that loads.
  static Ref<SceneObject> GetEntitySceneObject(const Entity& entity);
  static ModelLocatorComponent* GetEntityLocators(const Entity& entity);
  /// Its type is only known where effects are shown.
  template <class T = VFXAttachmentComponent>
  static T& GetOrAddVFXAttachmentComponent(Entity& entity) {
    return entity.GetOrAttach<T>();
  }

  // Nothing happens where the system isn't running.

  static void AddToSimSystem(SystemId id, Entity& entity);
  static void RemoveFromSimSystem(SystemId id, Entity& entity);
  static void AddToViewSystem(SystemId id, Entity& entity);
  static void RemoveFromViewSystem(SystemId id, Entity& entity);
  static void AddToTrueSystem(SystemId id, Entity& entity);
  static void RemoveFromTrueSystem(SystemId id, Entity& entity);

  /// Back to full health, and able to die again.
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
  /// The same as the view shows it.
  static bool IsEntityMoving(const Entity& entity);

  // Capabilities are named by their component: `Disable<WeaponSimComponent>(entity)`. The
  // aim is `LookSimComponent`. Each `Disable` needs an `Enable` of its own.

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

  /// The same as a state that can be queried and observed, as buffs set it.
  template <class T>
  static void Incapacitate(Entity& entity, bool should_set) {
    auto* incapacitated = entity.Get<IncapacitatedComponent>();
    if (!incapacitated) return;
    const EntityHandle handle(&entity);
    incapacitated->SetIncapacitate(GetCapability<T>(), should_set);
    if (handle) AnnounceIncapacitation(entity);
  }
  template <class T>
  static bool IsIncapacitated(const Entity& entity) {
    return entity.Is(&IncapacitatedComponent::IsIncapacitated, GetCapability<T>());
  }

 private:
  static void AnnounceIncapacitation(Entity& entity);
};

}  // namespace Vantor
