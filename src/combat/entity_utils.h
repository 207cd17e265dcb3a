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

/// What scripts, screens and the rest of a battle ask of any entity; the rules of the fight ask its
/// components. One that lacks the component in question answers false or null, and is left as it
/// is.
class EntityUtils {
 public:
  /// Null unless the current simulation's battle knows it.
  static Entity* GetEntity(InstanceId id);
  /// Whom the object, or the nearest one above it, belongs to; null if it is scenery.
  static Entity* GetEntity(const Ref<SceneObject>& object);
  static InstanceId GetInstanceId(const Entity* entity) {
    return entity ? entity->GetInstanceId() : InstanceId();
  }
  static bool IsBattleEntity(const Entity* entity) { return GetEntity(GetInstanceId(entity)); }
  /// Who has spawned it, or has spawned its spawner, and so on; null if that one has left the
  /// battle.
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

  // What an entity can do is named by its component: `Disable<WeaponSimComponent>(entity)`. The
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

  /// The same as a state that others can ask for and hear of, as buffs cause it.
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
