/*
 * Opens the title screen and creates the managers that the UI needs, and reports each task through
 * a callback that may come after the function has returned.
 */
#include "screens/base/ui_startup.h"

#include "camera_input/back_button_manager.h"
#include "content/configs/settings.h"
#include "game/fatal_error.h"
#include "game/game_service.h"
#include "screens/base/choice_popups.h"
#include "screens/base/flyover_text_screen.h"
#include "screens/base/screen_pool_manager.h"
#include "screens/base/spinner_manager.h"
#include "screens/home/home_menus_manager.h"
#include "ui/widgets/element_pool_manager.h"
#include "ui/widgets/text_manager.h"
#include "ui/widgets/ui_vfx_manager.h"

namespace Vantor {

void OpenTitleScreen(const std::function<void()>& on_done) {
  const Ref<TitleScreen> title = CreateScreen<TitleScreen>();
  title->Open(ScreenMode::Transition);
  title->Load([title, on_done](bool is_loaded) {
    if (is_loaded) {
      title->GetRoot()->SetSiblingIndex(0);
    } else if (Settings::GetInstance().IsHeadlessServer) {
      // Returns without `on_done`, so a server's start goes no further. A client whose title
      // screen fails to load skips this branch and carries on.
      return FailFatally(FatalErrorEnum::StartupTask, "The title screen could not be loaded");
    }
    on_done();
  });
}

void CreateUIManagers(const std::function<void()>& on_done) {
  GameService& game = GameService::Get();
  game.UIVfxManager.Create();
  game.ScreenPoolManager.Create();
  game.ElementPoolManager.Create();
  game.HomeMenusManager.Create();
  game.TextManager.Create();
  game.SpinnerManager.Create();
  game.FlyoverTextManager.Create();
  Service::GetDeviceBackButtonManager().SetQuitPrompt(ShowQuitPrompt);
  // Only this pool is waited for, not the other managers. The line must stay below
  // `ScreenPoolManager.Create()`, whose object it uses.
  game.ScreenPoolManager->PopupBackerScreenPool.NotifyWhenInitialized(on_done);
}

}  // namespace Vantor
