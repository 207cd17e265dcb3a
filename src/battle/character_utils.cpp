#include "battle/character_utils.h"

#include "combat/health_sim_component.h"

namespace Vantor {

bool CharacterUtils::IsCharacterDead(const Entity& entity) {
  const auto* health = entity.Get<HealthSimComponent>();
  return !health || health->IsDead();
}

}  // namespace Vantor
