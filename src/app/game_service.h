#pragma once

#include <cassert>
#include <memory>

#include "app/game_sim.h"
#include "app/game_view.h"
#include "core/host/service.h"

namespace Vantor {

class IntersectionManager;
class MapWalk;
class MapWalkView;
class SharedMap;
class VolumesManager;

namespace TarvoShared {
struct SharedContext;
}

inline namespace Configs {
class Settings;
}

/// Where code finds what the game keeps for its whole run, beside the framework's `Service`:
/// `GameService::Get().VolumesManager`. A manager that a start-up task makes is null before.
class GameService {
 public:
  /// Makes the settings and the framework's locator. There is one at a time.
  GameService();
  GameService(const GameService&) = delete;
  GameService& operator=(const GameService&) = delete;
  ~GameService();

  static GameService& Get() {
    assert(instance_ && "the game has no service locator");
    return *instance_;
  }
  /// The simulation that is being stepped; outside of steps the client's.
  static GameSim& GetSim() { return static_cast<GameSim&>(Service::GetSim()); }
  static GameView& GetView() { return Get().view_; }

  /// For when the player is known. The account's rules find it through `ContextLocator`, until
  /// another one replaces it with its listeners, or this locator goes.
  void SetSharedContext(std::unique_ptr<TarvoShared::SharedContext> context);

 private:
  /// First to come and last to go, so that managers find the locator while they are made and end.
  struct Registration {
    explicit Registration(GameService* service) { instance_ = service; }
    ~Registration() { instance_ = nullptr; }
  };

  static inline GameService* instance_ = nullptr;
  const Registration registration_{this};

  // What is declared later may use what stands above it until it is gone itself.
  const std::unique_ptr<Settings> settings_;
  const std::unique_ptr<Service> service_;
  std::unique_ptr<TarvoShared::SharedContext> shared_context_;
  GameView view_;

 public:
  const std::unique_ptr<Vantor::VolumesManager> VolumesManager;
  const std::unique_ptr<Vantor::IntersectionManager> IntersectionManager;
  /// The shapes that stand for art in the simulations; empty until the start-up has read them.
  const std::unique_ptr<ContentDatabase> AssetSimContentDatabase;
  const std::unique_ptr<SharedMap> Map;
  std::unique_ptr<Vantor::MapWalk> MapWalk;
  std::unique_ptr<Vantor::MapWalkView> MapWalkView;
};

}  // namespace Vantor
