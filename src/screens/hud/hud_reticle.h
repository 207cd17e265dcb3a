#pragma once

#include <string_view>

#include "game/event_observers.h"

namespace Pellix {
class Entity;
}

namespace Vantor {

class HudElements;

/// The reticle with its messages, a weapon's scope, and the white overlay for a blinded hero.
class HudReticle {
 public:
  explicit HudReticle(HudElements& elements);

  static bool HasScope(const Entity& character);

 private:
  void ObserveAim();
  /// Calls back only if the event's payload is the hero.
  void OnHero(EventId id, std::function<void(const Entity&)> callback);
  void ShowTargettingReticle(bool show) const;
  void ShowTarget(const Entity* target) const;
  void ShowReticleMessage(std::string_view string_id) const;

  HudElements& elements_;
  EventObservers events_;
};

}  // namespace Vantor
