#pragma once

#include "core/host/engine.h"
#include "game/game_service.h"

namespace Vantor {

/// The game's locators, from their first managers to their end, which may come in the middle of a
/// battle. There is one at a time.
class Game {
 public:
  Game();
  Game(const Game&) = delete;
  Game& operator=(const Game&) = delete;
  ~Game();

  /// Also sets up the screen manager, whose screens these cameras draw.
  IEngineSupport::Cameras CreateCameras();

 private:
  GameService service_;
};

}  // namespace Vantor
