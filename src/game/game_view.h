#pragma once

#include "core/collections/owned.h"
#include "core/vantor.h"
#include "entities/entity.h"

namespace Vantor {

/// What the game's presentation keeps beside the framework's `View`.
class GameView {
 public:
  /// What the fields hold ends among the managers of `owner`, which must outlive this.
  explicit GameView(Owner& owner) : owner_(owner) {}

 private:
  Owner& owner_;

 public:
  /// Whom the player of this device leads at the moment, if anybody.
  EntityHandle LocalPlayerCharacter;
  /// The letter of that character's team; 'x' outside of battles.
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
