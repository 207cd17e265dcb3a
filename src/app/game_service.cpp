#include "app/game_service.h"

#include "content/configs/settings.h"
#include "entities/zones/world_queries.h"

namespace Vantor {

GameService::GameService()
    : settings_(std::make_unique<Settings>()),
      service_(Service::Initialize<GameSim>()),
      VolumesManager(std::make_unique<Vantor::VolumesManager>()),
      IntersectionManager(std::make_unique<Vantor::IntersectionManager>()) {}

GameService::~GameService() {
  // A battle gives its entities back, for which it needs the services of both locators.
  Service::RequestSimCallback([] { GetSim().Clear(); });
}

}  // namespace Vantor
