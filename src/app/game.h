#pragma once

#include "core/host/engine.h"
#include "game/game_service.h"

namespace Vantor {

/// Owns the game's service locators. May be destroyed in the middle of a battle. Only one `Game`
/// may exist at a time.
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
