#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "core/host/timers.h"
#include "game/event_observers.h"
#include "script/script_launcher.h"
#include "ui/framework/screen_manager.h"

namespace Vantor {

class ButtonPulseScreen;
class TutorialHighlightScreen;
class TutorialSpotlightScreen;

/// Leads new players through their first hour. What happens there is up to a master script, which
/// launches one script for each tutorial; this keeps it running, and helps the player out when it
/// gets stuck.
class TutorialManager {
 public:
  static constexpr const char* MASTER_SCRIPT_ID = "Script_tutorial_master_outofbattle";

  TutorialManager();
  ~TutorialManager();

  /// To be called once `GameService` has this manager. `has_led_on`: whether the player has left
  /// the title. `on_stranded`: called if the script ends, fails or can't be loaded before he has.
  void LoadMasterScript(std::function<bool()> has_led_on, std::function<void()> on_stranded);
  void UnloadMasterScript() { master_.Stop(); }
  /// The tutorials that the master script can launch, in its order.
  std::vector<std::string> GetAllTutorialIds() const;

  bool IsButtonDisableActive() const { return is_button_disable_active_; }
  bool IsCriticalFailure() const { return is_critical_failure_; }

  /// For the script that recovers from a failed tutorial: buys the missing `items`, unlocks all
  /// heroes that it can, and shows the failure popup. Without `items`, only shows that popup.
  void Recover(const std::vector<std::string>& items, std::string_view store);
  /// Shown at most once. Its button restarts the game.
  void ShowCriticalFailurePopup();

 private:
  void OnCriticalFailure();
  static void CleanUpCurrentTutorial();
  void UnlockCharacters();

  ScriptLauncher master_;
  TrueTimer title_watch_;
  OwnedScreen<TutorialSpotlightScreen> overlay_spotlight_;
  OwnedScreen<TutorialHighlightScreen> overlay_highlight_;
  OwnedScreen<ButtonPulseScreen> overlay_pulse_;
  bool is_button_disable_active_ = false;
  bool is_critical_failure_ = false;
  bool is_popup_due_ = false;
  size_t purchases_awaited_ = 0;
  TrueTimer recovery_limit_;
  EventObservers events_;
};

}  // namespace Vantor
