#pragma once

#include <functional>
#include <memory>

#include "core/host/timers.h"
#include "core/vantor.h"

namespace Vantor {

class BattleState;

/// For a screen from which a battle can be started: prepares the battle's state, and loads its map,
/// while the player decides.
class MapLoaderContext {
 public:
  /// Real seconds before the loading starts, so that it doesn't disturb the screen's opening. If
  /// the player leaves earlier, nothing is loaded.
  static constexpr float DEFAULT_DELAY_SECS = 0.33F;

  /// Does nothing if a state for the same mission and map is already prepared.
  void StartBattlePreparation(const std::function<std::shared_ptr<BattleState>()>& state_factory);
  /// Drops the prepared state, with what it has loaded.
  void CleanupBattlePreparation();
  /// Hands over the prepared state, for entering the battle. During the delay, cancels the
  /// preparation and returns null.
  std::shared_ptr<BattleState> TakeBattleState();

 private:
  std::shared_ptr<BattleState> battle_state_;
  TrueTimer delay_;
};

}  // namespace Vantor
