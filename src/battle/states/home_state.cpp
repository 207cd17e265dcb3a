/*
 * Switches the arena data and the timed player updates on while the player is between battles, and
 * off again on leaving.
 */
#include "battle/states/home_state.h"

#include "device/platform_controller.h"
#include "game/game_service.h"
#include "player_meta/arena_data_manager.h"
#include "player_meta/timed_player_update_controller.h"

namespace Vantor {

void HomeState::OnEnter() {
  GameService& game = GameService::Get();
  game.ArenaDataManager->Enable();
  game.TimedPlayerUpdateCtrl->EnableManagers();
  // Undoes what entering a battle has set, since BattleState's exit doesn't do it. There may be no
  // controller.
  if (game.DevicePlatformController) game.DevicePlatformController->AllowDeviceToSleep();
}

// Calls back before it returns, so the caller must have finished its own preparations by then.
void HomeState::NotifyWhenReady(std::function<void()> on_ready) {
  // There are no menus that could be waited for.
  if (on_ready) on_ready();
}

void HomeState::OnExit(IState*) {
  GameService& game = GameService::Get();
  game.ArenaDataManager->Disable();
  game.TimedPlayerUpdateCtrl->DisableManagers();
}

}  // namespace Vantor
