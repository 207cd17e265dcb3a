/*
 * Loads a map, builds a `SimWalk` on it in each simulation and starts both with the same seed.
 * Control goes from the loader's callback to `Build`, then to a routine that waits for the
 * scripts, and last to `on_started`. The destructor undoes this in both simulations and then
 * unloads the shared map.
 */
#include "app/walk/map_walk.h"

#include "app/walk/sim_walk.h"
#include "combat/combat_managers.h"
#include "content/schema/missions_sheets.h"
#include "game/game_service.h"
#include "loaders/map_loader_utils.h"
#include "loaders/script_sim_loader.h"
#include "loaders/shared_map.h"
#include "loaders/sim_map.h"

namespace Vantor {

static bool IsAnyScriptLoading() {
  bool is_loading = false;
  Service::RequestSimCallback(
      [&] { is_loading |= GameService::GetSim().ScriptLoader->IsLoading(); });
  return is_loading;
}

MapWalk::MapWalk(std::string_view map_uid, RandSimSeed seed, std::function<void()> on_started)
    : seed_(seed), on_started_(std::move(on_started)) {
  loader_.LoadMap(map_uid, [this](const MapDatabase* map) {
    // Without a map there is nothing to wait for, but `client_` stays empty, so `IsRunning`
    // remains false.
    is_loading_ = map != nullptr;
    if (map) Build(*map);
  });
}

MapWalk::~MapWalk() {
  if (!client_) return;
  Service::RequestSimCallback([this] {
    GameSim& sim = GameService::GetSim();
    (sim.IsServer() ? server_ : client_).reset();
    // The walk has to go first: its destructor still uses the script loader.
    sim.Map.Reset();
    sim.ScriptLoader.Reset();
  });
  GameService::Get().Map->UnloadSharedMap();
}

void MapWalk::Build(const MapDatabase& map) {
  const std::string_view override_script = Service::GetContentDatabase().GetString(
      loader_.GetMapUid(), MapsColumnId::OverrideScriptId, "");
  MapLoaderUtils::LoadAssetSimData(map);
  CreateCombatManagers();
  Service::RequestSimCallback([&] {
    (Service::GetSim().IsServer() ? server_ : client_) =
        std::make_unique<SimWalk>(map, override_script);
  });
  GameService::Get().Map->OnMapLoaded();
  start_ = OwnedRoutine(Routines::Start(nullptr, StartWhenScriptsAreThere()));
}

/// Else the step in which a script starts would depend on how fast its file comes.
Routine MapWalk::StartWhenScriptsAreThere() {
  while (IsAnyScriptLoading()) co_await NextFrame();
  Service::RequestSimCallback([this] {
    Sim& sim = Service::GetSim();
    // Seeded right before the start, so that numbers drawn while loading have no effect on the
    // walk.
    sim.GetSimRand().SetSeed(seed_);
    (sim.IsServer() ? server_ : client_)->Start();
  });
  is_loading_ = false;
  if (on_started_) on_started_();
}

}  // namespace Vantor
