#pragma once

#include "core/vantor.h"
#include "entities/component_families.h"
#include "platform/text/enum_table.h"

namespace Pellix {
class Entity;
}

namespace Vantor {

/// What a character can be kept from doing, for those who choose that by data. Each stands for a
/// component that counts how often it is disabled.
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

/// Nothing happens to an entity without the component. Observers hear of each change, and may take
/// the entity apart.
class Capabilities {
 public:
  static bool Has(const Entity& entity, Capability capability);
  /// Takes or gives up one hold. `IncapacitatedComponent` has those that others can ask for.
  static void SetDisabled(Entity& entity, Capability capability, bool is_disabled);
};

}  // namespace Vantor
