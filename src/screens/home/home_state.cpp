#include "screens/home/home_state.h"

#include "core/logging/debug.h"
#include "device/platform_controller.h"
#include "game/game_service.h"
#include "player_meta/alliance/alliance_manager.h"
#include "player_meta/arena_data_manager.h"
#include "player_meta/timed_player_update_controller.h"
#include "screens/home/home_menus_manager.h"

namespace Vantor {

/// Sends the home's requests to the backend, and applies due updates to the account. A failure must
/// not keep the player from the home.
static void BringUpToDate() {
  const GameService& game = GameService::Get();
  Debug::Guard([&] { game.ArenaDataManager->Enable(); });
  Debug::Guard([&] { game.TimedPlayerUpdateCtrl->EnableManagers(); });
  Debug::Guard([&] {
    if (!game.AllianceManager->IsInAlliance()) return;
    game.AllianceManager->UpdateAllianceData();
    game.AllianceManager->StartMessagingSystem();
  });
}

void HomeState::OnEnter() {
  BringUpToDate();
  // The login of a new day, while the game runs, must have the same effects as a start.
  events_.OnClient(EventId::PlayerLoginCompleted, BringUpToDate);
  GameService& game = GameService::Get();
  if (game.DevicePlatformController) game.DevicePlatformController->AllowDeviceToSleep();
  is_ready_ = !game.HomeMenusManager;
  if (is_ready_) return;
  game.HomeMenusManager->LoadAllMenus([this] {
    is_ready_ = true;
    if (on_ready_) std::exchange(on_ready_, nullptr)();
  });
}

void HomeState::NotifyWhenReady(std::function<void()> on_ready) {
  if (!is_ready_) {
    on_ready_ = std::move(on_ready);
  } else if (on_ready) {
    on_ready();
  }
}

void HomeState::OnExit(IState*) {
  events_.Clear();
  GameService& game = GameService::Get();
  if (game.HomeMenusManager) game.HomeMenusManager->UnloadAllMenus();
  game.ArenaDataManager->Disable();
  game.TimedPlayerUpdateCtrl->DisableManagers();
  game.AllianceManager->StopMessagingSystem();
}

}  // namespace Vantor
