#pragma once

namespace Vantor {

/// Creates the combat managers of `GameService`, such as `DamageManager`. The content must be
/// loaded, and no battle may be running.
void CreateCombatManagers();

}  // namespace Vantor
