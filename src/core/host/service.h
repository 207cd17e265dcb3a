#pragma once

#include <cassert>
#include <concepts>
#include <cstdint>
#include <functional>
#include <memory>

#include "core/host/sim.h"

namespace Pellix {

class AssetManager;
class EntityAssetManager;
class BackButtonManager;
class BackendTimeEngine;
class ContentDatabase;
class FileLogAppender;
class InputManager;
class IWebManager;
class Lang;
class ScriptManager;
class TrueSystemManager;
class TrueTimeEngine;
class TrueTimerManager;

inline namespace Platform {
class Behaviour;
}

inline namespace States {
class StateMachine;
}

inline namespace UI {
inline namespace Screens {
class ScreenManager;
}
}  // namespace UI

inline namespace Services {

class View;

/// The locator of the framework's services, for example `Service::GetTrueTimers()`. All calls use
/// the current locator. It holds a client's and a server's simulation. The current one is the
/// client's unless `EnterSim` selects the server's.
class Service {
 public:
  /// Creates a locator with two simulations of class `T`, and makes it current. The result must
  /// outlive all users of the services.
  template <std::derived_from<Sim> T = Sim>
  [[nodiscard]] static std::unique_ptr<Service> Initialize() {
    std::unique_ptr<Service> service(new Service(std::make_unique<T>(), std::make_unique<T>()));
    Set(service.get());
    return service;
  }
  Service(const Service&) = delete;
  Service& operator=(const Service&) = delete;
  ~Service();

  /// With null, no locator is current.
  static void Set(Service* service) { instance_ = service; }
  static bool HasInstance() { return instance_ != nullptr; }

  // Simulations

  /// Frame times in milliseconds, 0 for one step a frame.
  static void InitializeSim(uint32_t client_frame_time, uint32_t server_frame_time,
                            double start_time);
  static Sim& GetSim() { return *Get().sim_; }
  /// Makes a simulation the current one until `LeaveSim`. `SimScope` makes both calls. Unpaired
  /// calls are an error, but still take effect.
  static Sim& EnterSim(bool to_server);
  static void LeaveSim();
  /// Runs `callback` at once: first in the server's simulation, then in the client's.
  static void RequestSimCallback(const std::function<void()>& callback);
  /// The client simulation's event manager, whichever simulation is current. The whole application
  /// uses it.
  static EventManager& GetClientEventManager() { return Get().client_sim_->GetEventManager(); }
  static void InitializeEventManager(int event_count);

  /// Scales the clocks of both simulations and of the view, and `Clock`. `scale`: 0 to 1000.
  static void ScaleTime(float scale);
  static void SetServerFrameTime(int time_per_frame);

  // Services that exist once the host has started

  /// Runs routines for classes that aren't behaviours.
  static Behaviour& GetRoutineFactory() { return *Get().routine_factory_; }
  static void SetRoutineFactory(Behaviour* behaviour) { Get().routine_factory_ = behaviour; }
  static BackendTimeEngine& GetBackendTime() { return *Get().backend_time_; }
  static void SetBackendTime(std::unique_ptr<BackendTimeEngine> time);
  static TrueTimeEngine& GetTrueTime() { return *Get().true_time_; }
  static void SetTrueTime(std::unique_ptr<TrueTimeEngine> time);
  static TrueTimerManager& GetTrueTimers() { return *Get().true_timers_; }
  static void SetTrueTimers(std::unique_ptr<TrueTimerManager> timers);
  static TrueSystemManager& GetTrueSystems() { return *Get().true_systems_; }
  static void SetTrueSystems(std::unique_ptr<TrueSystemManager> systems);
  static View& GetView() { return *Get().view_; }
  static void SetView(std::unique_ptr<View> view);
  static InputManager& GetUserInput() { return *Get().user_input_; }
  static void SetUserInput(std::unique_ptr<InputManager> input);
  static BackButtonManager& GetDeviceBackButtonManager() { return *Get().back_button_; }
  static ScreenManager& GetScreenManager() { return *Get().screen_manager_; }
  /// Null until the host has started.
  static IWebManager* GetWebManager() { return Get().web_manager_.get(); }
  static void SetWebManager(std::unique_ptr<IWebManager> manager);

  /// Null until the host has started.
  static ScriptManager* GetScriptManager() { return Get().script_manager_.get(); }
  static void SetScriptManager(std::unique_ptr<ScriptManager> manager);
  static EntityAssetManager& GetAssetManager() { return *Get().asset_manager_; }
  /// Returns `GetAssetManager()`, for code below the layer of entities.
  static AssetManager& GetAssets();
  static void SetAssetManager(std::unique_ptr<EntityAssetManager> manager);
  static Lang& GetLang() { return *Get().lang_; }
  static void SetLang(std::unique_ptr<Lang> lang);

  // Services that the game makes

  /// Empty until the start-up has read the content.
  static ContentDatabase& GetContentDatabase() { return *Get().content_database_; }
  static void SetContentDatabase(std::unique_ptr<ContentDatabase> database);
  /// Null until the start-up has created it.
  static StateMachine* GetStateMachine() { return Get().state_machine_.get(); }
  static void InitializeStateMachine(int state_changed_event_id);
  /// Null until the start-up has created it.
  static std::shared_ptr<FileLogAppender> GetFileLogAppender() { return Get().file_log_appender_; }
  static void SetFileLogAppender(std::shared_ptr<FileLogAppender> appender);

 private:
  Service(std::unique_ptr<Sim> client_sim, std::unique_ptr<Sim> server_sim);

  static Service& Get() {
    assert(instance_ && "no service locator is current");
    return *instance_;
  }

  static inline Service* instance_ = nullptr;

  // Destroyed from the last to the first, so each may use those above it until its end.
  std::shared_ptr<FileLogAppender> file_log_appender_;
  std::unique_ptr<ContentDatabase> content_database_;
  std::unique_ptr<Sim> client_sim_;
  std::unique_ptr<Sim> server_sim_;
  std::unique_ptr<ScriptManager> script_manager_;
  Sim* sim_;
  bool is_in_sim_ = false;
  bool is_sim_error_reported_ = false;
  Behaviour* routine_factory_ = nullptr;
  std::unique_ptr<BackendTimeEngine> backend_time_;
  std::unique_ptr<TrueTimeEngine> true_time_;
  std::unique_ptr<TrueTimerManager> true_timers_;
  std::unique_ptr<TrueSystemManager> true_systems_;
  std::unique_ptr<View> view_;
  std::unique_ptr<InputManager> user_input_;
  std::unique_ptr<BackButtonManager> back_button_;
  std::unique_ptr<IWebManager> web_manager_;
  std::unique_ptr<EntityAssetManager> asset_manager_;
  std::unique_ptr<Lang> lang_;
  std::unique_ptr<ScreenManager> screen_manager_;
  std::unique_ptr<StateMachine> state_machine_;
};

/// Makes a simulation the current one until the end of the scope, even if an exception ends it.
class SimScope {
 public:
  explicit SimScope(bool to_server) { Service::EnterSim(to_server); }
  SimScope(const SimScope&) = delete;
  SimScope& operator=(const SimScope&) = delete;
  ~SimScope() { Service::LeaveSim(); }
};

}  // namespace Services
}  // namespace Pellix
