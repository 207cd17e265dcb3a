#pragma once

#include <string_view>

#include "game/event_observers.h"

namespace Vantor {

/// Restarts the game within the process: after a fatal alert, for another language or another
/// account. The old game is destroyed with its scene, as at the end of the process. A battle server
/// exits instead.
class ReloadGameManager {
 public:
  ReloadGameManager();

  /// `reload_type` tells observers of `GameReloadStarted` why. Only the first call counts.
  void StartReload(std::string_view reload_type);

 private:
  bool is_reloading_ = false;
  EventObservers events_;
};

}  // namespace Vantor
