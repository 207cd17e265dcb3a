#pragma once

#include <cstdint>

#include "entities/entity.h"
#include "game/event_observers.h"

namespace Vantor {

/// Turns the events of the HUD's buttons into orders for the player's character, and zooms the
/// camera.
class HudInputHandler {
 public:
  explicit HudInputHandler(Entity& player);

 private:
  /// Calls `order` at each event `id`, while the player controls a character.
  void OnEvent(EventId id, void (*order)(Entity& player));
  void OnCharacterGone(const Entity& character);
  void RequestSwap(int32_t index) const;

  EntityHandle player_;
  EventObservers events_;
};

}  // namespace Vantor
