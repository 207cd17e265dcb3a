#pragma once

#include <functional>
#include <memory>
#include <string_view>

#include "core/utils/sim_rand.h"
#include "loaders/map_database_loader.h"
#include "platform/scenes/routine.h"

namespace Vantor {

class SimWalk;

/// Provisional: what the program does after its start, until it has a home and battles. It loads a
/// map and lets a few heroes walk it while its scripts run, alike in both simulations.
class MapWalk {
 public:
  static constexpr std::string_view SAMPLE_MAP = "map_quay";

  /// `map_uid`: a row of the sheet `Maps`. `on_started` comes before the first step of the walk.
  explicit MapWalk(std::string_view map_uid = SAMPLE_MAP, RandSimSeed seed = {1, 1},
                   std::function<void()> on_started = {});
  MapWalk(const MapWalk&) = delete;
  MapWalk& operator=(const MapWalk&) = delete;
  /// Takes the map and all on it out of the world. Not within a step.
  ~MapWalk();

  bool IsLoading() const { return is_loading_; }
  /// False while the map loads, and for ever if it cannot be had. What follows needs it to be true.
  bool IsRunning() const { return client_ && !is_loading_; }

  const std::string& GetMapUid() const { return loader_.GetMapUid(); }
  const MapDatabase& GetMap() const { return *loader_.GetMap(); }
  SimWalk& GetClient() const { return *client_; }
  SimWalk& GetServer() const { return *server_; }

 private:
  void Build(const MapDatabase& map);
  Routine StartWhenScriptsAreThere();

  RandSimSeed seed_;
  std::function<void()> on_started_;
  bool is_loading_ = true;
  MapDatabaseLoader loader_;
  std::unique_ptr<SimWalk> server_;
  std::unique_ptr<SimWalk> client_;
  OwnedRoutine start_;
};

}  // namespace Vantor
