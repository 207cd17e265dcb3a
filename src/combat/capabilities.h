#pragma once

#include "core/vantor.h"
#include "entities/component_families.h"
#include "platform/text/enum_table.h"

namespace Pellix {
class Entity;
}

namespace Vantor {

/// The capabilities of a character that can be disabled. Each has its own component.
PELLIX_ENUM(Capability, Movement, Aim, Weapon, Ability, CoverUsage, TagTeamSwap, StanceChanging,
            MeleeAttack, MeleeDefense, Count);

/// The component of each `Capability`, in the order of the enumerators.
using CapabilityComponents =
    FamilyList<MovementSimComponent, LookSimComponent, WeaponSimComponent, AbilitySimComponent,
               CoverUserComponent, TagTeamSwapComponent, StanceSimComponent,
               MeleeAttackSimComponent, MeleeDefenseSimComponent>;
static_assert(CapabilityComponents::COUNT == static_cast<int>(Capability::Count));

template <class T>
constexpr Capability GetCapability() {
  constexpr int kPlace = CapabilityComponents::Find<T>();
  static_assert(kPlace < CapabilityComponents::COUNT, "no capability stands for this component");
  return static_cast<Capability>(kPlace);
}

/// Disables a character's capabilities. This may send an event, and the code that handles the event
/// may destroy the entity.
class Capabilities {
 public:
  static bool Has(const Entity& entity, Capability capability);
  /// Disables or re-enables the capability. Each call with true must be undone by one call with
  /// false. If the entity must count as incapacitated, use `IncapacitatedComponent` instead.
  static void SetDisabled(Entity& entity, Capability capability, bool is_disabled);
};

}  // namespace Vantor
