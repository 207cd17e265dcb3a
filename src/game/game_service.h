#pragma once

#include <cassert>
#include <memory>
#include <utility>
#include <vector>

#include "core/collections/owned.h"
#include "core/host/service.h"
#include "game/game_sim.h"
#include "game/game_view.h"

namespace Pellix {
class ContentDatabase;
}

namespace Vantor {

namespace TarvoShared {
struct SharedContext;
}

inline namespace Configs {
class Settings;
}

/// The game's service locator, beside the framework's `Service`; use it as in
/// `GameService::Get().VolumesManager`. An `Owned` manager is null until the start-up has created
/// it. The locator destroys these managers at its end, the last created first.
class GameService {
 public:
  /// Creates the settings and the framework's locator. Only one `GameService` may exist.
  GameService();
  GameService(const GameService&) = delete;
  GameService& operator=(const GameService&) = delete;
  ~GameService();

  static bool HasInstance() { return instance_ != nullptr; }
  static GameService& Get() {
    assert(instance_ && "the game has no service locator");
    return *instance_;
  }
  /// The simulation that is being stepped or was entered with `SimScope`; else the client's.
  static GameSim& GetSim() { return static_cast<GameSim&>(Service::GetSim()); }
  static GameView& GetView() { return Get().view_; }

  /// Gives the account's rules their context, which they find through `ContextLocator`. The next
  /// call, or the end of this locator, destroys the context with its listeners.
  void SetSharedContext(std::unique_ptr<TarvoShared::SharedContext> context);

  /// Creates an object that nothing looks up, such as a manager that only observes events. It is
  /// destroyed with the managers, the last created first.
  template <class T, class... Arguments>
  T& Keep(Arguments&&... arguments) {
    const auto field = std::make_shared<Owned<T>>(owner_);
    kept_.push_back(field);
    return field->Create(std::forward<Arguments>(arguments)...);
  }

 private:
  /// Created first and destroyed last, so that managers find the locator at any time in their life.
  struct Registration {
    explicit Registration(GameService* service) : Owner(service) { instance_ = service; }
    ~Registration() {
      if (instance_ == Owner) instance_ = nullptr;
    }
    GameService* Owner;
  };

  static inline GameService* instance_ = nullptr;
  const Registration registration_{this};

  // Destroyed in reverse order, so each member's destructor may use the members above it.
  const std::unique_ptr<Settings> settings_;
  const std::unique_ptr<Service> service_;
  std::unique_ptr<TarvoShared::SharedContext> shared_context_;
  Owner owner_;
  GameView view_{owner_};
  std::vector<std::shared_ptr<OwnedBase>> kept_;

 public:
  // The program and its machine
  Owned<class VantorProfiler> Profiler{owner_};
  Owned<class CrashReportingManager> CrashReportingManager{owner_};
  Owned<class StructuredLogDataManager> StructuredLogDataManager{owner_};
  Owned<class PlatformController> DevicePlatformController{owner_};
  Owned<class CameraManager> CameraManager{owner_};
  Owned<class HapticFeedbackManager> HapticFeedbackManager{owner_};
  /// Null on a server, and if the setting `EnableAudio` is off.
  Owned<class AudioManager> AudioManager{owner_};
  // Lists of what each map, script and behaviour tree needs in a battle; null until loaded.
  Owned<Pellix::ContentDatabase> MapContentDatabase{owner_};
  Owned<Pellix::ContentDatabase> ScriptContentDatabase{owner_};
  Owned<Pellix::ContentDatabase> BehaviorContentDatabase{owner_};
  Owned<class IBackgroundDownloader> BackgroundDownloader{owner_};

  // The account
  Owned<class TarvoContext> TarvoContext{owner_};
  Owned<class TarvoClient> TarvoClient{owner_};
  Owned<class TimedPlayerUpdateController> TimedPlayerUpdateCtrl{owner_};
  Owned<class ArenaDataManager> ArenaDataManager{owner_};
  Owned<class AllianceManager> AllianceManager{owner_};

  // Battles
  /// The colliders of art assets, for the simulations; empty until the start-up has read them.
  Owned<Pellix::ContentDatabase> AssetSimContentDatabase{owner_};
  Owned<class SharedMap> Map{owner_};
  Owned<class BattleSettings> BattleSettings{owner_};
  Owned<class StateTransitioner> StateTransitioner{owner_};
  Owned<class SpawnManager> SpawnManager{owner_};
  Owned<class IntersectionManager> IntersectionManager{owner_};
  Owned<class VolumesManager> VolumesManager{owner_};
  Owned<class FormulaEvaluator> FormulaEvaluator{owner_};
  Owned<class DamageManager> DamageManager{owner_};
  Owned<class BuffManager> BuffManager{owner_};
  Owned<class PassiveAbilityManager> PassiveAbilityManager{owner_};
  Owned<class ProjectileManager> ProjectileManager{owner_};
  Owned<class CharacterColliderFactory> CharacterColliderFactory{owner_};
  Owned<class AtlasManager> AtlasManager{owner_};
  // The managers of the running battle, or of the last one; null before the first.
  std::shared_ptr<class BattleManager> BattleManager;
  /// The same object as `BattleManager`, for code that only needs to know what battle it is.
  std::shared_ptr<const class RunningBattle> Battle;
  std::shared_ptr<class MapLoader> MapLoader;

  // Null on a server
  Owned<class RelayQosService> Qos{owner_};
  Owned<class HomeMenusManager> HomeMenusManager{owner_};
  Owned<class TutorialManager> TutorialManager{owner_};
  Owned<class UIVfxManager> UIVfxManager{owner_};
  Owned<class ScreenPoolManager> ScreenPoolManager{owner_};
  Owned<class ElementPoolManager> ElementPoolManager{owner_};
  Owned<class TextManager> TextManager{owner_};
  Owned<class SpinnerManager> SpinnerManager{owner_};
  Owned<class FlyoverTextManager> FlyoverTextManager{owner_};
  Owned<class IRateGameManager> RateGameManager{owner_};
  Owned<class GameServicesController> GameServicesController{owner_};
  Owned<class AccountSyncController> AccountSyncCtrl{owner_};
};

}  // namespace Vantor
