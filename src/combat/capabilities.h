#pragma once

#include "core/vantor.h"
#include "entities/component_families.h"
#include "platform/text/enum_table.h"

namespace Pellix {
class Entity;
}

namespace Vantor {

/// Capabilities of a character that can be disabled, as values for tables and parameters. Each
/// stands for a component that counts how often it is disabled.
PELLIX_ENUM(Capability, Movement, Aim, Weapon, Ability, CoverUsage, TagTeamSwap, StanceChanging,
            MeleeAttack, MeleeDefense, Count);

/// Those components, in the same order.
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

/// Does nothing for an entity without the component. Each change sends an event, whose observers
/// may destroy the entity.
class Capabilities {
 public:
  static bool Has(const Entity& entity, Capability capability);
  /// Adds or releases one hold. `IncapacitatedComponent` has those that can be queried.
  static void SetDisabled(Entity& entity, Capability capability, bool is_disabled);
};

}  // namespace Vantor
