#include "battle/character_utils.h"

#include "combat/health_sim_component.h"
#include "entities/characters/group_component.h"

namespace Vantor {

bool CharacterUtils::IsCharacterDead(const Entity& entity) {
  const auto* health = entity.Get<HealthSimComponent>();
  return !health || health->IsDead();
}

bool CharacterUtils::IsCharacterAnEnemy(const Entity& entity, const Entity& other) {
  const auto* groups = other.Get<GroupComponent>();
  return groups && groups->HasEnemy(entity);
}

}  // namespace Vantor
