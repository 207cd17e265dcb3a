#pragma once

#include <memory>

#include "core/vantor.h"
#include "entities/entity.h"

namespace Vantor {

class VFXManager;

/// What the game's presentation keeps beside the framework's `View`.
struct GameView {
  GameView();
  ~GameView();

  /// Whom the player of this device leads at the moment, if anybody.
  EntityHandle LocalPlayerCharacter;
  /// Null where nobody looks, as on a server.
  std::unique_ptr<Vantor::VFXManager> VFXManager;
};

}  // namespace Vantor
