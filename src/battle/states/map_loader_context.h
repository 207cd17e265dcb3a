#pragma once

#include <functional>
#include <memory>

#include "core/host/timers.h"
#include "core/vantor.h"

namespace Vantor {

class BattleState;

/// For a screen from which a battle can be started: it has the battle's state ready, and its map
/// loading, while the player makes up his mind.
class MapLoaderContext {
 public:
  /// Real seconds in which the screen comes in undisturbed, and the player may move on.
  static constexpr float DEFAULT_DELAY_SECS = 0.33F;

  /// A state for the same mission on the same map as the one that is held changes nothing.
  void StartBattlePreparation(const std::function<std::shared_ptr<BattleState>()>& state_factory);
  /// Drops the state, with what it has loaded.
  void CleanupBattlePreparation();
  /// For whoever enters the battle. Null until the delay is over.
  std::shared_ptr<BattleState> TakeBattleState();

 private:
  std::shared_ptr<BattleState> battle_state_;
  TrueTimer delay_;
};

}  // namespace Vantor
