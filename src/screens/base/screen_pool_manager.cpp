#include "screens/base/screen_pool_manager.h"

#include "screens/base/cinematic_screens.h"
#include "screens/base/dialog_screens.h"
#include "screens/base/popup_backer_screen.h"
#include "screens/hud/overlays/countdown_screens.h"
#include "screens/hud/overlays/enemy_role_icon_screen.h"
#include "screens/tutorial/narrative_screens.h"

namespace Vantor {

ScreenPoolManager::ScreenPoolManager()
    : CinematicTitleScreenPool(1, ScreenMode::Cinematic),
      DialogRespawnScreenPool(1, ScreenMode::Main),
      EnemyRoleIconScreenPool(4, ScreenMode::World),
      GameDialogScreenPool(5, ScreenMode::Main),
      GenericDialogScreenPool(1, ScreenMode::Main),
      GenericInfoScreenPool(1, ScreenMode::Main),
      NarrativeDialogScreenPool(3, ScreenMode::Cinematic),
      PopupBackerScreenPool(1, ScreenMode::Main) {}

}  // namespace Vantor
