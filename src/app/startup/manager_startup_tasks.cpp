#include "app/startup/manager_startup_tasks.h"

#include "analytics/vantor_profiler.h"
#include "game/game_service.h"

namespace Vantor {

void CreateGameManagers() {
  GameService& game = GameService::Get();
  game.Profiler->FinishInitialization();
}

}  // namespace Vantor
