#include "game/game_service.h"

#include "battle/flow/battle_manager.h"
#include "content/configs/settings.h"
#include "content/content_database.h"
#include "content/schema/game_schema.h"
#include "core/states/state_machine.h"
#include "entities/zones/world_queries.h"
#include "loaders/shared_map.h"
#include "player_model/context/shared_context.h"
#include "ui/framework/screen_manager.h"

namespace Vantor {

GameService::GameService()
    : settings_(std::make_unique<Settings>()), service_(Service::Initialize<GameSim>()) {
  VolumesManager.Create();
  IntersectionManager.Create();
  AssetSimContentDatabase.Create(GetSimDataSchema());
  Map.Create();
}

GameService::~GameService() {
  // The framework's locator outlives the managers, but what it holds of the game uses them.
  if (StateMachine* states = Service::GetStateMachine()) states->DropState();
  // A reload may come in the middle of a battle.
  if (BattleManager && BattleManager->GetGameMode() != VantorGameMode::Invalid) {
    BattleManager->OnExit();
  }
  Battle.reset();
  BattleManager.reset();
  MapLoader.reset();
  Service::GetScreenManager().DestroyAll();
  // A battle gives its entities back, for which it needs the services of both locators.
  Service::RequestSimCallback([] { GetSim().Clear(); });
  owner_.Clear();
}

void GameService::SetSharedContext(std::unique_ptr<TarvoShared::SharedContext> context) {
  shared_context_ = std::move(context);
  TarvoShared::ContextLocator::SetContext(shared_context_.get());
}

}  // namespace Vantor
