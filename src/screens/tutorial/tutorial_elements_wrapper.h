#pragma once

#include "core/host/timers.h"
#include "game/event_observers.h"
#include "ui/framework/screen_manager.h"

namespace Vantor {

class FueFingerScreen;
class FueSpotlightScreen;
class FueThumbScreen;

/// Shows a frame, finger or thumb when scripts ask for it during a battle. The HUD owns this.
class TutorialElementsWrapper {
 public:
  TutorialElementsWrapper();
  ~TutorialElementsWrapper();

 private:
  void ShowAimArea();
  void HideAimArea();

  OwnedScreen<FueSpotlightScreen> spotlight_;
  OwnedScreen<FueFingerScreen> finger_;
  OwnedScreen<FueThumbScreen> thumb_;
  TrueTimer thumb_timer_;
  EventObservers events_;
};

}  // namespace Vantor
