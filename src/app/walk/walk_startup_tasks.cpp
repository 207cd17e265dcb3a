#include "app/walk/walk_startup_tasks.h"

#include "app/walk/map_walk.h"
#include "app/walk/map_walk_view.h"
#include "content/configs/settings.h"
#include "game/game_service.h"

namespace Vantor {

bool MapWalkStartupTask::OnStart() {
  GameService::Get().MapWalk.Create();
  return false;
}

bool MapWalkStartupTask::OnProgress(float) { return !GameService::Get().MapWalk->IsLoading(); }

bool MapWalkViewStartupTask::OnStart() {
  GameService& game = GameService::Get();
  const Settings& settings = Settings::GetInstance();
  if (settings.IsHeadlessServer || settings.IsViewDisabled || !game.MapWalk->IsRunning()) {
    return true;
  }
  game.MapWalkView.Create(*game.MapWalk);
  return false;
}

bool MapWalkViewStartupTask::OnProgress(float) { return GameService::Get().MapWalkView->TryShow(); }

}  // namespace Vantor
