/*
 * Keeps one pip from a pool for each valid enemy of the hero. Update first returns the pips whose
 * entity no longer qualifies, then adds pips for enemies in the battle that have none, so pips_
 * holds no entity twice.
 */
#include "screens/hud/hud_enemy_pips.h"

#include <algorithm>

#include "match/battle_context.h"
#include "screens/hud/hud_utils.h"
#include "ui/bindings/hud_elements.h"

namespace Vantor {

static bool IsStandingEnemy(const Entity* entity) {
  const Entity* hero = HudUtils::GetHero().Get();
  return entity && hero && CharacterUtils::IsCharacterValid(*entity) &&
         CharacterUtils::IsCharacterAnEnemy(*entity, *hero);
}

HudEnemyPips::HudEnemyPips(HudElements& elements) : pool_(elements.GetCharEmptyImage()) {}

void HudEnemyPips::Update() {
  // Without a hero nobody counts as an enemy, so all pips go back to the pool here, even when no
  // battle remains.
  std::erase_if(pips_, [this](const PipEntry& pip) {
    if (IsStandingEnemy(pip.Entity.Get())) return false;
    pool_.ReturnToPool(pip);
    return true;
  });
  const BattleContext* battle = GameService::GetSim().BattleContext.Get();
  if (!battle) return;
  for (const EntityHandle& character : battle->GetNonPlayerCharacters()) {
    Entity* enemy = character.Get();
    const auto is_his = [enemy](const PipEntry& pip) { return pip.Entity.Get() == enemy; };
    if (!IsStandingEnemy(enemy) || std::ranges::any_of(pips_, is_his)) continue;
    pips_.push_back(pool_.GetFromPool(*enemy));
  }
}

}  // namespace Vantor
