/*
 * Builds the framework's services and steps them in every frame. On waking it creates the support
 * object by its class name, and that object must assign `Service`; on start it fills `Service`
 * with clocks, timers, systems, input and managers before the support object's own start. Each
 * frame updates the backend clock and the input first, then the server simulation, the client
 * simulation, the view and the true time. A `LoggedException` from the clocks ends both
 * simulations, while the other services are still stepped in later frames.
 */
#include "core/host/engine.h"

#include "camera_input/back_button_manager.h"
#include "camera_input/input_manager.h"
#include "content/lang.h"
#include "core/events/event_manager.h"
#include "core/host/service.h"
#include "core/host/view.h"
#include "core/logging/file_log_appender.h"
#include "core/time/sim_time_engine.h"
#include "core/time/timer_manager.h"
#include "core/time/true_time_engine.h"
#include "core/time/view_time_engine.h"
#include "core/web/web_manager.h"
#include "entities/entity_asset_manager.h"
#include "entities/system_manager.h"
#include "platform/scenes/application.h"
#include "platform/scenes/type.h"
#include "platform/system/clock.h"
#include "script/script_manager.h"
#include "ui/framework/screen_manager.h"

namespace Pellix::inline Services {

void Engine::OnWake() {
  if (EngineSupportClassName.empty()) throw Exception("EngineSupportClassName not specified");
  const Type* type = Types::Find(EngineSupportClassName);
  if (!type) throw Exception("Type named by EngineSupportClassName not found");
  // `object` owns the new instance until the cast has succeeded, so a type of the wrong kind is
  // destroyed when the exception is thrown. After that, ownership passes to `support_`.
  std::unique_ptr<Object> object = type->Create();
  auto* support = dynamic_cast<IEngineSupport*>(object.get());
  if (!support) {
    throw Exception(
        "EngineSupportClassName doesn't refer to a type that implements IEngineSupport");
  }
  static_cast<void>(object.release());
  support_.reset(support);
  support_->OnAwake();
  // `OnAwake` has to create the `Service` instance, as everything from `OnStart` on uses it.
  if (!Service::HasInstance()) throw Exception("Service.Instance is not assigned");
}

void Engine::OnEnable() { log_handler_ = Console::Subscribe(&FileLogAppender::HandleLog); }
void Engine::OnDisable() { log_handler_.End(); }

void Engine::OnStart() {
  // True when `OnWake` threw an exception, which leaves no support object or no `Service` to work
  // with.
  if (!support_ || !Service::HasInstance()) return;
  Application::SetRunsInBackground(true);
  Application::SetTargetFrameRate(TargetFrameRate);
  Clock::SetTimeScale(1);
  InitializeService(Clock::GetPreciseRealTime());
  support_->OnStart();
}

// The order matters, as later services take earlier ones: the asset manager gets the web manager
// and the true time, and the input gets the cameras. All clocks share `start_time`, so they begin
// at the same moment.
void Engine::InitializeService(double start_time) {
  Service::SetRoutineFactory(this);
  Service::SetTrueTime(std::make_unique<TrueTimeEngine>(PhysicsFrameTime, start_time));
  Service::SetBackendTime(std::make_unique<BackendTimeEngine>(start_time));
  Service::SetTrueTimers(std::make_unique<TrueTimerManager>());
  Service::SetTrueSystems(std::make_unique<TrueSystemManager>());
  // In every frame the timers fire before the systems.
  Service::GetTrueTime().RegisterFrameTimeObserver(&Service::GetTrueTimers());
  Service::GetTrueTime().RegisterFrameTimeObserver(&Service::GetTrueSystems());
  Service::SetView(std::make_unique<View>(PhysicsFrameTime, start_time));
  // A frame time of 0 selects one client step per frame.
  Service::InitializeSim(SyncClientSimView ? 0 : ClientSimFrameTime, ServerSimFrameTime,
                         start_time);
  // The clocks are set by now, as `CreateCameras` promises, and the input manager below needs the
  // result.
  const IEngineSupport::Cameras cameras = support_->CreateCameras();
  Service::SetUserInput(
      std::make_unique<InputManager>(start_time, std::make_unique<TwoFingerTouchScreen>(),
                                     cameras.World, cameras.UI, TapTolerance, SwipeTolerance));
  Service::SetWebManager(std::make_unique<WebManager>(this));
  Service::SetScriptManager(std::make_unique<ScriptManager>());
  Service::SetAssetManager(
      std::make_unique<EntityAssetManager>(Service::GetWebManager(), &Service::GetTrueTime()));
  Service::GetAssetManager().SetInitialEntityPoolCapacity(InitialEntityPoolCapacity);
  Service::SetLang(std::make_unique<Lang>());
}

void Engine::OnFrame(float) {
  // A failed start leaves nothing to step.
  if (!support_ || !Service::HasInstance()) return;
  const double now = Clock::GetPreciseRealTime();
  Service::GetBackendTime().OnUpdate(now);
  Service::GetUserInput().OnUpdate(now);
  Service::GetDeviceBackButtonManager().OnUpdate();
  // Scripts can be released here, since none is running.
  Service::GetScriptManager()->ReleaseRetired();
  try {
    StepClocks(now);
  } catch (const LoggedException& exception) {
    StopSimulations(exception);
  }
}

// Brackets the simulations with the true time: its frame starts before they step, and its own
// update, which comes last, runs after them and the view. An exception from a simulation skips the
// rest of this frame only.
void Engine::StepClocks(double now) {
  Service::GetTrueTime().OnFrameStart();
  for (const bool is_server : {true, false}) {
    // Once the simulations have stopped, this skips both in each frame, yet the view and the true
    // time still advance.
    if (have_simulations_stopped_) break;
    // After a `LoggedException`, `StopSimulations` leaves the simulation.
    is_in_simulation_ = true;
    Sim& sim = Service::EnterSim(is_server);
    sim.GetSimTime().OnUpdate(now);
    Service::LeaveSim();
    // Reached only if the step threw nothing. Otherwise the flag stays true and tells
    // `StopSimulations` that `LeaveSim` is still due.
    is_in_simulation_ = false;
  }
  Service::GetView().GetViewTime().OnUpdate(now);
  Service::GetTrueTime().OnUpdate(now);
}

void Engine::StopSimulations(const LoggedException& exception) {
  Debug::LogError(std::string(exception.what()) + "\n" +
                  DescribeException(exception.GetException()));
  // `exchange` returns the old value, so only the first failure gets past this line. Later ones,
  // for example from the view, are just logged.
  if (std::exchange(have_simulations_stopped_, true)) return;
  // An exception from the view or the true time arrives with the flag false; leaving then would
  // have no matching `EnterSim`.
  if (is_in_simulation_) Service::LeaveSim();
  LoggedException::HandleException(exception);
}

// The web manager shows that `InitializeService` got at least that far, and a count above 0 that
// the client's event ids have been set. The calls for pause, focus and quit are dropped until both
// hold.
bool Engine::IsInitialized() const {
  return support_ && Service::HasInstance() && Service::GetWebManager() &&
         Service::GetClientEventManager().GetEventCount() > 0;
}

void Engine::OnPause(bool paused) {
  if (IsInitialized()) support_->OnPause(paused, Clock::GetPreciseRealTime());
}
void Engine::OnFocus(bool has_focus) {
  if (IsInitialized()) support_->OnFocus(has_focus, Clock::GetPreciseRealTime());
}
void Engine::OnSceneEnding() {
  // So that screens are destroyed while their elements and all managers still exist.
  if (support_ && Service::HasInstance()) Service::GetScreenManager().DestroyAll();
}

void Engine::OnQuit() {
  if (IsInitialized()) support_->OnQuit();
}

}  // namespace Pellix::inline Services
