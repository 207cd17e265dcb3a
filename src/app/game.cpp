#include "app/game.h"

#include "battle/flow/battle_manager.h"
#include "camera_input/camera_manager.h"
#include "content/content_database.h"
#include "content/schema/game_schema.h"
#include "core/states/state_machine.h"
#include "entities/map/shared_map.h"
#include "entities/zones/world_queries.h"
#include "ui/framework/screen_manager.h"
#include "ui/widgets/engine_custom_elements.h"

namespace Vantor {

Game::Game() {
  service_.VolumesManager.Create();
  service_.IntersectionManager.Create();
  service_.AssetSimContentDatabase.Create(GetSimDataSchema());
  service_.Map.Create();
}

Game::~Game() {
  // The framework's state machine outlives the managers, but its current state uses them.
  if (StateMachine* states = Service::GetStateMachine()) states->DropState();
  // A reload may come in the middle of a battle.
  const auto& battle = service_.BattleManager;
  if (battle && battle->GetGameMode() != VantorGameMode::Invalid) battle->OnExit();
  service_.Battle.reset();
  service_.BattleManager.reset();
  service_.MapLoader.reset();
  Service::GetScreenManager().DestroyAll();
  // Done here, since releasing a battle's entities needs both `Service` and `GameService`.
  Service::RequestSimCallback([] { GameService::GetSim().Clear(); });
}

IEngineSupport::Cameras Game::CreateCameras() {
  CameraManager& cameras = service_.CameraManager.Create();
  Service::GetScreenManager().Initialize(
      std::make_unique<EngineCustomElementFactory>(),
      {&cameras.MainUICamera, &cameras.CinematicUICamera, &cameras.LoadUICamera,
       &cameras.MainWorldCamera, &cameras.MainUICamera, &cameras.VfxUICamera,
       &cameras.OverlayUIManager},
      [&cameras](bool enabled) { cameras.MainUICamera.ToggleRaycaster(enabled); });
  return {&cameras.MainWorldCamera, &cameras.MainUICamera};
}

}  // namespace Vantor
