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

/// Leads new players through their first hour: runs a master script, which launches one script for
/// each tutorial, and helps players out when a script fails.
class TutorialManager {
 public:
  static constexpr const char* MASTER_SCRIPT_ID = "Script_tutorial_master_outofbattle";

  TutorialManager();
  ~TutorialManager();

  /// Call this after `GameService::TutorialManager` is set. `has_led_on`: whether the player leaves
  /// the title screen. `on_stranded`: runs if the script ends, fails or can't be loaded before
  /// that.
  void LoadMasterScript(std::function<bool()> has_led_on, std::function<void()> on_stranded);
  void UnloadMasterScript() { master_.Stop(); }
  /// The tutorials that the running master script can launch. Some may be listed repeatedly.
  std::vector<std::string> GetAllTutorialIds() const;

  bool IsButtonDisableActive() const { return is_button_disable_active_; }
  bool IsCriticalFailure() const { return is_critical_failure_; }

  /// For scripts, after a failed tutorial: buys `items`, then unlocks all heroes that can be
  /// unlocked, and shows the failure popup. Without `items`, only shows the popup.
  void Recover(const std::vector<std::string>& items, std::string_view store);
  /// Shows the popup only once, after a critical failure. Its button restarts the game.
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
