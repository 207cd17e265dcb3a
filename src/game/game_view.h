#pragma once

#include "core/collections/owned.h"
#include "core/vantor.h"
#include "entities/entity.h"

namespace Vantor {

/// The game's own part of the presentation, beside the framework's `View`.
class GameView {
 public:
  /// `owner`: also owns the managers of `GameService`, and must outlive this.
  explicit GameView(Owner& owner) : owner_(owner) {}

 private:
  Owner& owner_;

 public:
  /// The character that this device's player controls at the moment, if any.
  EntityHandle LocalPlayerCharacter;
  /// The letter of the local player's team; 'x' outside of battles.
  char LocalPlayerTeam = 'x';

  Owned<class PerformanceDisplayManager> PerformanceDisplayManager{owner_};
  Owned<class RenderingManager> RenderingManager{owner_};
  Owned<class VFXManager> VFXManager{owner_};

  // Null outside of battles
  Owned<class TimelineViewObserver> TimelineViewObserver{owner_};
  Owned<class DamageableViewController> DamageableController{owner_};
  Owned<class MeleeCameraController> MeleeCameraController{owner_};
  Owned<class CharacterViewEventListener> CharacterViewEventListener{owner_};
};

}  // namespace Vantor
