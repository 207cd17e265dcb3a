#pragma once

#include "screens/base/loading_screens.h"

namespace Vantor {

/// Shows the spinner while there are requests for it, and between a wipe out and the next wipe in.
/// To disable input as well, see `UIUtils::DisableUiInput`.
class SpinnerManager {
 public:
  SpinnerManager();

  // Call these in pairs. They return how many requests are open; hiding without any returns -1.
  int ShowSpinner();
  int HideSpinner();

  /// `position`: from the middle, in canvas units. Hiding the spinner resets both settings.
  void UpdateSpinner(const Vector3& position, bool show_scrim);
  void ResetSpinner();

 private:
  /// Real seconds from hiding the spinner to closing its screen.
  static constexpr float CLOSE_DELAY = 1;

  void OnWipeOutStarted();
  void OnWipeInStarted();

  OwnedScreen<SpinnerScreen> screen_ = CreateScreen<SpinnerScreen>();
  int count_ = 0;
  bool is_transition_detected_ = false;
  TrueTimer close_timer_;
  EventObservers events_;
};

}  // namespace Vantor
