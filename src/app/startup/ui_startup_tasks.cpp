/*
 * Opens the title screen, creates the managers of the user interface, and decides what the back
 * button asks. Both start-up functions hand `done` to a callback, so the start-up can wait until
 * the loading has ended. CreateUIManagers also installs ShowQuitPrompt, which chooses its text and
 * effect by whether a PvE battle is running when it is called.
 */
#include "app/startup/ui_startup_tasks.h"

#include "battle/flow/battle_manager.h"
#include "camera_input/back_button_manager.h"
#include "game/game_service.h"
#include "platform/scenes/application.h"
#include "player_meta/campaign_utils.h"
#include "screens/base/choice_popups.h"
#include "screens/base/flyover_text_screen.h"
#include "screens/base/screen_pool_manager.h"
#include "screens/base/spinner_manager.h"
#include "screens/home/home_menus_manager.h"
#include "ui/widgets/element_pool_manager.h"
#include "ui/widgets/text_manager.h"
#include "ui/widgets/ui_utils.h"
#include "ui/widgets/ui_vfx_manager.h"

namespace Vantor {

void OpenTitleScreen(const OnStepDone& done) {
  const Ref<TitleScreen> title = CreateScreen<TitleScreen>();
  title->Open(ScreenMode::Transition);
  // The callback holds the title, and calls `done` after a failed load too, so that a missing
  // title doesn't stop the start.
  title->Load([title, done](bool is_loaded) {
    // Index 0 puts the title before its siblings, even those added while it loaded.
    if (is_loaded) title->GetRoot()->SetSiblingIndex(0);
    done();
  });
}

/// Shown when nothing handles the back button.
static void ShowQuitPrompt() {
  const Lang& lang = Service::GetLang();
  const std::string title = lang.Get(StringId::UI_ANDROID_QUIT_PROMPT_TITLE);
  const std::shared_ptr<BattleManager> battle = GameService::Get().BattleManager;
  if (battle && battle->IsInPvEBattle()) {
    // Paired with OnQuitBattlePromptClosed, which is told of a No as well as a Yes.
    battle->OnQuitBattlePromptShown();
    // Heroes whom a mission provides need no rest.
    const bool is_canon =
        CampaignUtils::GetMissionDifficulty(battle->GetMissionUid()) == MissionDifficulty::Canon;
    YesNoPopupScreen::ShowYesNoAlert(
        title,
        is_canon ? lang.Get(StringId::UI_ANDROID_QUIT_CANON_PROMPT_DESC)
                 : lang.Get(StringId::UI_ANDROID_QUIT_BATTLE_PROMPT_DESC,
                            UIUtils::GetHeroRefreshDisplayTimerText()),
        [asked = std::weak_ptr(battle)](bool is_yes) {
          // The battle may end while the question is open. The weak pointer doesn't keep it alive,
          // and the answer is then dropped.
          if (const auto running = asked.lock()) {
            running->OnQuitBattlePromptClosed(is_yes);
          }
        },
        YesNoPopupScreen::Harmless::No);
  } else {
    YesNoPopupScreen::ShowYesNoAlert(
        title, lang.Get(StringId::UI_ANDROID_QUIT_PROMPT_DESC),
        [](bool is_yes) {
          if (is_yes) Application::Quit();
        },
        YesNoPopupScreen::Harmless::No);
  }
}

void CreateUIManagers(const OnStepDone& done) {
  GameService& game = GameService::Get();
  game.UIVfxManager.Create();
  game.ScreenPoolManager.Create();
  game.ElementPoolManager.Create();
  game.HomeMenusManager.Create();
  game.TextManager.Create();
  game.SpinnerManager.Create();
  game.FlyoverTextManager.Create();
  Service::GetDeviceBackButtonManager().SetQuitPrompt(ShowQuitPrompt);
  game.ScreenPoolManager->PopupBackerScreenPool.NotifyWhenInitialized(done);
}

}  // namespace Vantor
