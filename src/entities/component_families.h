#pragma once

#include <type_traits>

namespace Pellix {

/// A list of classes, which need only be declared.
template <class... Families>
struct FamilyList {
  static constexpr int COUNT = sizeof...(Families);

  /// The index of `T` in the list; `COUNT` if it is missing.
  template <class T>
  static constexpr int Find() {
    int place = 0;
    static_cast<void>(((std::is_same_v<T, Families> || (place++, false)) || ...));
    return place;
  }
};

}  // namespace Pellix

namespace Vantor {

/// Every component family of the game. An entity has at most one component of each.
/// `Entity::DetachAll` detaches them in this order.
// clang-format off
using ComponentFamilies = Pellix::FamilyList<
    class AnimationComponentBase,
    class BuffSimComponent,
    class CharacterLimbSimComponent,
    class DamageablePieceComponent,
    class AIAggroComponent,
    class AITargetingComponent,
    class AbilitySimComponent,
    class AimAssistComponent,
    class BehaviorTreeComponent,
    class CharacterComponent,
    class CleanupComponent,
    class CoverUserComponent,
    class DamageableSimComponent,
    class DamageableViewComponent,
    class DynamicObjectComponent,
    class GravitySimComponent,
    class GroupComponent,
    class HealthSimComponent,
    class IncapacitatedComponent,
    class InteractableSimComponent,
    class LevitationSimComponent,
    class LoadingSimComponent,
    class LocationViewComponent,
    class LookSimComponent,
    class MeleeAttackSimComponent,
    class MeleeAttackViewComponent,
    class MeleeDefenseSimComponent,
    class MeleeDefenseViewComponent,
    class MissionComponent,
    class ModelLocatorComponent,
    class MovementSimComponent,
    class MovementViewComponent,
    class NetworkFeatureComponent,
    class NodeMovementComponent,
    class NodePointComponent,
    class PassiveSimComponent,
    class PlayerManagerComponent,
    class ProjectileProtectionSimComponent,
    class ProjectileSimComponent,
    class ProjectileViewComponent,
    class RotationSimComponent,
    class RotationViewComponent,
    class ScriptComponent,
    class StanceSimComponent,
    class TagTeamSwapComponent,
    class TargetSimComponent,
    class TargetableSimComponent,
    class TriggerZoneComponent,
    class VFXAttachmentComponent,
    class VisibleComponent,
    class VisionComponent,
    class WeaponSimComponent,
    class SquadManagerComponent,
    class TagSimComponent,
    class AutomationMovementViewComponent,
    class LocationSimComponent,
    class PrimaryAssetComponent,
    class SecondaryAssetsComponent,
    class NetworkComponent>;
// clang-format on

}  // namespace Vantor
