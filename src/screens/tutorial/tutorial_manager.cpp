/*
 * Runs the master script and helps the player out when a tutorial breaks. A critical failure
 * clears the tutorial's overlays, blocks input and makes a popup due. Scripts can then call
 * `Recover`, which buys items, unlocks characters and shows the popup; a timer shows it if that
 * takes too long. `is_popup_due_` lets only the first of these paths show it.
 */
#include "screens/tutorial/tutorial_manager.h"

#include <algorithm>

#include "content/configs/pref_constants.h"
#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "core/logging/debug.h"
#include "game/payloads/tutorial_payloads.h"
#include "platform/system/preferences.h"
#include "player_meta/player_meta_utils.h"
#include "screens/base/alert_screen.h"
#include "screens/base/dialog_screens.h"
#include "screens/tutorial/tutorial_overlays.h"
#include "script/port.h"
#include "script/script.h"
#include "script/script_node.h"
#include "script/script_sim_manager.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

/// A setting for testers, who can then continue after a broken tutorial.
static bool AreFailuresIgnored() {
  // Only the key's presence counts, whatever its value.
  return Preferences::Has(PrefConstants::PREF_SHOULD_SKIP_ON_TUTORIAL_FAILURE);
}

TutorialManager::TutorialManager()
    : overlay_spotlight_(CreateScreen<TutorialSpotlightScreen>()),
      overlay_highlight_(CreateScreen<TutorialHighlightScreen>()),
      overlay_pulse_(CreateScreen<ButtonPulseScreen>()) {
  events_.OnClient(EventId::TutorialButtonsDisabled, [this](const ButtonsDisabledEventInfo& info) {
    is_button_disable_active_ = info.IsDisabled;
  });
  events_.OnClient(EventId::TutorialCriticalFailureOccurred, [this] { OnCriticalFailure(); });
  ScreenManager& screens = Service::GetScreenManager();
  // The three overlays subscribe to their events when they load, so they must be loaded before a
  // script sends one.
  screens.PreloadAndInstantiateScreen(overlay_spotlight_);
  screens.PreloadAndInstantiateScreen(overlay_highlight_);
  screens.PreloadAndInstantiateScreen(overlay_pulse_);
}

TutorialManager::~TutorialManager() = default;

/// A failed node may have ended the flow that would have taken the player off the title screen.
static bool HasFailedNode() {
  const auto has_failed = [](const auto& node) { return node->HasFailed(); };
  // Looks through all running graphs, since each tutorial has a script of its own beside the
  // master script.
  return std::ranges::any_of(
      Service::GetSim().GetScriptSimManager().RunningGraphs,
      [&](const Script* script) { return std::ranges::any_of(script->GetNodes(), has_failed); });
}

void TutorialManager::LoadMasterScript(std::function<bool()> has_led_on,
                                       std::function<void()> on_stranded) {
  constexpr float kPatience = 5;
  // The watch starts before the launch, so that the launch's callback can stop it even if it comes
  // at once. It copies both functions because the callback below takes the originals.
  title_watch_.StartRepeating(kPatience, [this, has_led_on, on_stranded] {
    if (has_led_on()) return title_watch_.Stop();
    // Time alone strands nobody: a slow script without a failed node is checked again five seconds
    // later.
    if (!HasFailedNode()) return;
    title_watch_.Stop();
    master_.Stop();
    on_stranded();
  });
  master_.Launch(MASTER_SCRIPT_ID, [this, has_led_on = std::move(has_led_on),
                                    on_stranded = std::move(on_stranded)](bool success) {
    title_watch_.Stop();
    if (!success) Debug::LogErrorFormat("No script {0} leads on", MASTER_SCRIPT_ID);
    // A script can also succeed without taking the player off the title screen, so success isn't
    // enough.
    if (!has_led_on()) on_stranded();
  });
}

std::vector<std::string> TutorialManager::GetAllTutorialIds() const {
  std::vector<std::string> ids;
  if (!master_.GetScript()) return ids;
  // Pairs the end of a node's type name with the port that holds its tutorial's id.
  constexpr std::pair<std::string_view, const char*> kLaunchers[] = {
      {"TryLaunchTutorialNode", "Tutorial ID"}, {"TryResumeTutorialNode", "Resume Tutorial ID"}};
  for (const auto& node : master_.GetScript()->GetNodes()) {
    for (const auto& [type, port] : kLaunchers) {
      if (!node->GetTypeName().ends_with(type)) continue;
      // The cast is unchecked: a node type listed above must have the named port, and that port
      // must hold a `TextValue`.
      const auto* input = static_cast<const ValueInput<TextValue>*>(node->FindInput(port));
      if (const TextValue id = input->GetValue(); !id.Get().empty()) ids.emplace_back(id.Get());
    }
  }
  return ids;
}

// If failures are ignored, the condition ends before the exchange, so `IsCriticalFailure` stays
// false.
void TutorialManager::OnCriticalFailure() {
  // The event may be sent several times, since one broken step can break the next.
  if (AreFailuresIgnored() || std::exchange(is_critical_failure_, true)) return;
  CleanUpCurrentTutorial();
  UIUtils::DisableUiInput();
  is_popup_due_ = true;
  constexpr float kLongestRecovery = 10;
  // Recovery depends on replies from the server, and input is blocked until the popup appears. If
  // the timer comes first, a recovery that ends later finds no popup due.
  recovery_limit_.Start(kLongestRecovery, [this] { ShowCriticalFailurePopup(); });
}

void TutorialManager::CleanUpCurrentTutorial() {
  // Sends the events that end each effect, so that their listeners undo them as they would for a
  // script.
  SendClientEvent(EventId::TutorialOverlaySpotlightHidden);
  SendClientEvent(EventId::TutorialPulseHidden);
  SendClientEvent(EventId::TutorialButtonIsolated, ButtonIsolationEventInfo("", nullptr));
  // This also resets `is_button_disable_active_`, through the handler in the constructor.
  SendClientEvent(EventId::TutorialButtonsDisabled, ButtonsDisabledEventInfo("", false));
  ScreenManager& screens = Service::GetScreenManager();
  screens.CloseScreen(screens.GetScreen<GameDialogScreen>(), /*destroy=*/false);
}

void TutorialManager::Recover(const std::vector<std::string>& items, std::string_view store) {
  // The count and the observer are in place before the first purchase, so that no completion is
  // missed.
  purchases_awaited_ = items.size();
  if (items.empty()) return ShowCriticalFailurePopup();
  events_.OnClient(EventId::ItemPurchaseServerCommandCompleted, [this] {
    // With two items the count goes from 2 to 1 to 0, and the second completion unlocks the
    // characters. Later purchases find 0 and are ignored; without the first check the unsigned
    // count would wrap around.
    if (purchases_awaited_ > 0 && --purchases_awaited_ == 0) UnlockCharacters();
  });
  for (const std::string& item : items) {
    constexpr int32_t kWhereverItStands = -1;
    PlayerMetaUtils::StorePurchaseItem(store, item, 1, kWhereverItStands, /*is_pack=*/false);
  }
}

void TutorialManager::UnlockCharacters() {
  for (const Row& character : Service::GetContentDatabase().GetRows(SheetId::Characters)) {
    if (PlayerMetaUtils::IsCharacterUnlockable(character.GetUid())) {
      PlayerMetaUtils::UnlockCharacter(character.GetUid());
    }
  }
  ShowCriticalFailurePopup();
}

void TutorialManager::ShowCriticalFailurePopup() {
  // Does nothing unless `OnCriticalFailure` has made a popup due, and clears that mark for later
  // calls.
  if (AreFailuresIgnored() || !std::exchange(is_popup_due_, false)) return;
  recovery_limit_.Stop();
  const Lang& lang = Service::GetLang();
  AlertScreen::ShowModal(lang.Get(StringId::ERROR_TITLE), lang.Get(StringId::ERROR_TUTORIAL_DESC),
                         lang.Get(StringId::OK),
                         [] { SendClientEvent(EventId::AlertReloadButtonClicked); });
  // Ends the block set in `OnCriticalFailure`, so that the popup's button can be pressed.
  UIUtils::EnableUiInput();
}

}  // namespace Vantor
