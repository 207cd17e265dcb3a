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

/// The tutorials that code knows by name.
struct TutorialIds {
  static constexpr const char* MISSION_1 = "Script_tutorial_fue_mission_1";
  static constexpr const char* MISSION_2 = "Script_tutorial_fue_mission_2";
  static constexpr const char* STORE3_TUTORIAL_TRANSITION =
      "Script_tutorial_fue_store3_v3_c0_transition";
  static constexpr const char* STORE3_TUTORIAL_INTRO = "Script_tutorial_fue_store3_v3_c1_intro";
  static constexpr const char* STORE3_TUTORIAL_CHAR1 = "Script_tutorial_fue_store3_v3_c2_char";
  static constexpr const char* STORE3_TUTORIAL_CHAR2 = "Script_tutorial_fue_store3_v3_c3_char";
  static constexpr const char* ARENA_TUTORIAL = "Script_tutorial_fue_arena_v2";
  static constexpr const char* STORE4_TUTORIAL_INTRO = "Script_tutorial_fue_store4_v3_c1_intro";
  static constexpr const char* COLLECTION_TUTORIAL = "Script_tutorial_fue_collection_c0_start";
  static constexpr const char* COLLECTION_TUTORIAL2 = "Script_tutorial_fue_collection_c1_open";
  static constexpr const char* COLLECTION_TUTORIAL3 = "Script_tutorial_fue_collection_c2_rank";
  static constexpr const char* FREE_CRATE_TUTORIAL = "Script_tutorial_fue_free_crate_c0_start";
  static constexpr const char* ARENA2_TUTORIAL = "Script_tutorial_fue_arena2";
  static constexpr const char* ALLIANCES_TUTORIAL = "Script_tuorial_fue_alliances";
  /// With this one the player knows the game.
  static constexpr const char* INITIAL_FUE_LAST_STEP = ARENA2_TUTORIAL;

  static constexpr const char* ORDERED_TUTORIAL_IDS[] = {MISSION_1,
                                                         MISSION_2,
                                                         STORE3_TUTORIAL_TRANSITION,
                                                         STORE3_TUTORIAL_INTRO,
                                                         STORE3_TUTORIAL_CHAR1,
                                                         STORE3_TUTORIAL_CHAR2,
                                                         ARENA_TUTORIAL,
                                                         STORE4_TUTORIAL_INTRO,
                                                         COLLECTION_TUTORIAL,
                                                         COLLECTION_TUTORIAL2,
                                                         COLLECTION_TUTORIAL3,
                                                         FREE_CRATE_TUTORIAL,
                                                         ARENA2_TUTORIAL,
                                                         ALLIANCES_TUTORIAL};
};

/// Leads new players through their first hour. What happens there is up to a master script, which
/// launches one script for each tutorial; this keeps it running, and helps the player out when it
/// gets stuck.
class TutorialManager {
 public:
  static constexpr const char* MASTER_SCRIPT_ID = "Script_tutorial_master_outofbattle";

  TutorialManager();
  ~TutorialManager();

  /// For when others can find this manager. `on_end`: the script has ended, or there is none.
  void LoadMasterScript(std::function<void()> on_end);
  void UnloadMasterScript() { master_.Stop(); }
  /// All that the master script can launch, in its order.
  std::vector<std::string> GetAllTutorialIds() const;

  bool IsButtonDisableActive() const { return is_button_disable_active_; }
  bool IsCriticalFailure() const { return is_critical_failure_; }

  /// For the script that makes up for a failed tutorial: buys what the player should have by now
  /// and lets all heroes join who can. Then the popup tells the player.
  void Recover(const std::vector<std::string>& items, std::string_view store);
  /// Once at most. Its button starts the game anew.
  void ShowCriticalFailurePopup();

 private:
  void OnCriticalFailure();
  static void CleanUpCurrentTutorial();
  void UnlockCharacters();

  ScriptLauncher master_;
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
