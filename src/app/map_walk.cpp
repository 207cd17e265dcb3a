/*
 * Loads a map and then builds a `SimWalk` in the simulation that each callback runs in, as the
 * server's or the client's; the destructor takes them apart the same way. Loading ends even
 * without a map, so that a start-up task polling it can go on.
 */
#include "app/map_walk.h"

#include "app/game_service.h"
#include "app/sim_walk.h"
#include "content/schema/missions_sheets.h"
#include "loaders/map_loader_utils.h"
#include "loaders/shared_map.h"
#include "loaders/sim_map.h"

namespace Vantor {

MapWalk::MapWalk(std::string_view map_uid, RandSimSeed seed, std::function<void()> on_started)
    : seed_(seed), on_started_(std::move(on_started)) {
  loader_.LoadMap(map_uid, [this](const MapDatabase* map) {
    is_loading_ = false;
    if (map) Start(*map);
  });
}

MapWalk::~MapWalk() {
  if (!IsRunning()) return;
  Service::RequestSimCallback([this] {
    GameSim& sim = GameService::GetSim();
    (sim.IsServer() ? server_ : client_).reset();
    // The `SimWalk` was built from the map, so it goes first.
    sim.Map.reset();
  });
  GameService::Get().Map->UnloadSharedMap();
}

void MapWalk::Start(const MapDatabase& map) {
  const std::string_view override_script = Service::GetContentDatabase().GetString(
      loader_.GetMapUid(), MapsColumnId::OverrideScriptId, "");
  MapLoaderUtils::LoadAssetSimData(map);
  Service::RequestSimCallback([&] {
    Sim& sim = Service::GetSim();
    // Seeded first, so that draws made while the `SimWalk` is built follow the seed.
    sim.GetSimRand().SetSeed(seed_);
    (sim.IsServer() ? server_ : client_) = std::make_unique<SimWalk>(map, override_script);
  });
  GameService::Get().Map->OnMapLoaded();
  if (on_started_) on_started_();
}

}  // namespace Vantor
