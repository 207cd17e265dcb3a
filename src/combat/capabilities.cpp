#include "combat/capabilities.h"

#include "battle/entity_utils.h"
#include "battle/tag_team/tag_team_swap_component.h"
#include "combat/abilities/ability_sim_component.h"
#include "combat/health/incapacitated_component.h"
#include "combat/melee/melee_attack_sim_component.h"
#include "combat/melee/melee_defense_sim_component.h"
#include "combat/weapons/weapon_sim_component.h"
#include "entities/movement/cover_user_component.h"
#include "entities/movement/look_sim_component.h"
#include "entities/movement/movement_sim_component.h"
#include "entities/movement/stance_sim_component.h"

namespace Vantor {
namespace {

struct CapabilityAccess {
  bool (*Has)(const Entity& entity);
  void (*SetDisabled)(Entity& entity, bool is_disabled);
  void (*SetIncapacitated)(Entity& entity, bool is_incapacitated);
};

template <class T>
constexpr CapabilityAccess kAccessTo = {
    [](const Entity& entity) { return entity.Has<T>(); },
    [](Entity& entity, bool is_disabled) {
      is_disabled ? EntityUtils::Disable<T>(entity) : EntityUtils::Enable<T>(entity);
    },
    [](Entity& entity, bool is_incapacitated) {
      auto* incapacitated = entity.Get<IncapacitatedComponent>();
      if (incapacitated) incapacitated->SetIncapacitate<T>(is_incapacitated);
    }};

template <class... Components>
const CapabilityAccess& GetAccessAt(size_t place, FamilyList<Components...>) {
  static constexpr CapabilityAccess kAll[] = {kAccessTo<Components>...};
  return kAll[place];
}

const CapabilityAccess& GetAccess(Capability capability) {
  return GetAccessAt(static_cast<size_t>(capability), CapabilityComponents());
}

}  // namespace

bool Capabilities::Has(const Entity& entity, Capability capability) {
  return GetAccess(capability).Has(entity);
}

void Capabilities::SetDisabled(Entity& entity, Capability capability, bool is_disabled) {
  GetAccess(capability).SetDisabled(entity, is_disabled);
}

void Capabilities::SetIncapacitated(Entity& entity, Capability capability, bool is_incapacitated) {
  GetAccess(capability).SetIncapacitated(entity, is_incapacitated);
}

}  // namespace Vantor
