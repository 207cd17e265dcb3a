#include "combat/combat_managers.h"

#include "combat/buffs/buff_manager.h"
#include "combat/health/damage_manager.h"
#include "combat/health/formula_evaluator.h"
#include "combat/limbs/character_limbs.h"
#include "combat/projectiles/projectile_manager.h"
#include "combat/projectiles/projectile_sim_component.h"
#include "entities/entity_asset_manager.h"
#include "game/game_service.h"

namespace Vantor {

void CreateCombatManagers() {
  GameService& game = GameService::Get();
  game.FormulaEvaluator.Create();
  game.DamageManager.Create();
  game.BuffManager.Create();
  game.ProjectileManager.Create();
  game.CharacterColliderFactory.Create();
  // Reserves memory for this many projectiles in advance, enough for the busiest moment of a fight.
  constexpr int kProjectilesAtOnce = 128;
  Service::GetAssetManager().SetInitialComponentPoolCapacity<ProjectileSimComponent>(
      kProjectilesAtOnce);
}

}  // namespace Vantor
