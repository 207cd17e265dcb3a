#pragma once

namespace Vantor {

/// Gives `GameService` what combat keeps for the whole run: formulas, damage, buffs, limbs and
/// projectiles. The content must be loaded, and no battle running.
void CreateCombatManagers();

}  // namespace Vantor
