/*
 * Builds the game's long-lived services and takes them down in an order that lets a battle still
 * use them.
 */
#include "app/game_service.h"

#include "app/walk/map_walk.h"
#include "app/walk/map_walk_view.h"
#include "content/configs/settings.h"
#include "content/content_database.h"
#include "content/schema/game_schema.h"
#include "entities/zones/world_queries.h"
#include "loaders/shared_map.h"
#include "player_model/context/shared_context.h"

namespace Vantor {

GameService::GameService()
    : settings_(std::make_unique<Settings>()),
      service_(Service::Initialize<GameSim>()),
      VolumesManager(std::make_unique<Vantor::VolumesManager>()),
      IntersectionManager(std::make_unique<Vantor::IntersectionManager>()),
      AssetSimContentDatabase(std::make_unique<ContentDatabase>(GetSimDataSchema())),
      Map(std::make_unique<SharedMap>()) {}

GameService::~GameService() {
  // Both walk objects go before `Clear()` destroys the simulation's map. The other members still
  // exist while this body runs.
  MapWalkView.reset();
  MapWalk.reset();
  // A battle gives its entities back, for which it needs the services of both locators.
  Service::RequestSimCallback([] { GetSim().Clear(); });
}

void GameService::SetSharedContext(std::unique_ptr<TarvoShared::SharedContext> context) {
  shared_context_ = std::move(context);
  // The locator gets a bare pointer while `shared_context_` keeps ownership, so each replacement
  // must renew it.
  TarvoShared::ContextLocator::SetContext(shared_context_.get());
}

}  // namespace Vantor
