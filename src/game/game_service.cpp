/*
 * Sets up and takes down the game's service locator.
 */
#include "game/game_service.h"

#include "content/configs/settings.h"
#include "player_model/context/shared_context.h"

namespace Vantor {

GameService::GameService()
    : settings_(std::make_unique<Settings>()), service_(Service::Initialize<GameSim>()) {}

// Destroys the managers while the settings, the framework's services and the shared context still
// exist.
GameService::~GameService() { owner_.Clear(); }

void GameService::SetSharedContext(std::unique_ptr<TarvoShared::SharedContext> context) {
  shared_context_ = std::move(context);
  TarvoShared::ContextLocator::SetContext(shared_context_.get());
}

}  // namespace Vantor
