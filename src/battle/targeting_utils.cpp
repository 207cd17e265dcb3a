/*
 * Combines up to three components into one answer on whether an entity can be a target.
 */
#include "battle/targeting_utils.h"

#include "combat/health_sim_component.h"
#include "combat/targetable_components.h"
#include "entities/characters/character_component.h"

namespace Vantor {

bool TargetingUtils::IsTargetValid(const Entity& entity) {
  const auto* character = entity.Get<CharacterComponent>();
  const auto* health = entity.Get<HealthSimComponent>();
  const auto* targetable = entity.Get<TargetableSimComponent>();
  // A component that is missing never rules the entity out, so one with none of the three is
  // valid.
  return (!character || character->IsActive) && (!health || !health->IsDead()) &&
         (!targetable || targetable->IsTargetable());
}

}  // namespace Vantor
