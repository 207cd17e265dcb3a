#include "screens/base/screen_pool_manager.h"

#include "screens/base/cinematic_screens.h"
#include "screens/base/dialog_screens.h"
#include "screens/base/popup_backer_screen.h"

namespace Vantor {

ScreenPoolManager::ScreenPoolManager()
    : CinematicTitleScreenPool(1, ScreenMode::Cinematic),
      GameDialogScreenPool(5, ScreenMode::Main),
      GenericDialogScreenPool(1, ScreenMode::Main),
      GenericInfoScreenPool(1, ScreenMode::Main),
      PopupBackerScreenPool(1, ScreenMode::Main) {}

}  // namespace Vantor
