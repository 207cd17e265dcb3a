#include "core/host/service.h"

#include <utility>

#include "camera_input/back_button_manager.h"
#include "camera_input/input_manager.h"
#include "content/content_database.h"
#include "content/lang.h"
#include "core/events/event_manager.h"
#include "core/host/view.h"
#include "core/logging/debug.h"
#include "core/logging/file_log_appender.h"
#include "core/states/state_machine.h"
#include "core/time/sim_time_engine.h"
#include "core/time/timer_manager.h"
#include "core/time/true_time_engine.h"
#include "core/time/view_time_engine.h"
#include "core/web/web_manager.h"
#include "entities/entity_asset_manager.h"
#include "entities/system_manager.h"
#include "platform/system/clock.h"
#include "script/script_manager.h"
#include "ui/framework/screen_manager.h"

namespace Pellix::inline Services {

Service::Service(std::unique_ptr<Sim> client_sim, std::unique_ptr<Sim> server_sim)
    : client_sim_(std::move(client_sim)),
      server_sim_(std::move(server_sim)),
      sim_(client_sim_.get()),
      back_button_(std::make_unique<BackButtonManager>()),
      screen_manager_(std::make_unique<ScreenManager>()) {}

Service::~Service() {
  if (instance_ == this) instance_ = nullptr;
}

void Service::InitializeSim(uint32_t client_frame_time, uint32_t server_frame_time,
                            double start_time) {
  Service& service = Get();
  service.client_sim_->Initialize(false, client_frame_time, start_time);
  service.server_sim_->Initialize(true, server_frame_time, start_time);
  service.sim_ = service.client_sim_.get();
  service.is_in_sim_ = false;
  service.is_sim_error_reported_ = false;
  if (service.view_) {
    service.client_sim_->GetSimTime().RegisterLagObserver(&service.view_->GetViewTime());
  }
}

Sim& Service::EnterSim(bool to_server) {
  Service& service = Get();
  if (service.is_in_sim_ && !std::exchange(service.is_sim_error_reported_, true)) {
    Debug::LogError("Entering an already-entered sim");
  }
  service.sim_ = to_server ? service.server_sim_.get() : service.client_sim_.get();
  service.is_in_sim_ = true;
  return *service.sim_;
}

void Service::LeaveSim() {
  Service& service = Get();
  if (!service.is_in_sim_) Debug::LogError("Leaving an already-left sim");
  service.is_in_sim_ = false;
  service.sim_ = service.client_sim_.get();
}

void Service::RequestSimCallback(const std::function<void()>& callback) {
  if (Get().is_in_sim_) Debug::LogError("Should not request sim callback while sim is active");
  for (const bool to_server : {true, false}) {
    const SimScope scope(to_server);
    callback();
  }
}

void Service::InitializeEventManager(int event_count) {
  Get().client_sim_->GetEventManager().Initialize(event_count);
  Get().server_sim_->GetEventManager().Initialize(event_count);
}

void Service::ScaleTime(float scale) {
  // If the scale is invalid, the first call throws, before any clock has changed.
  Get().server_sim_->GetSimTime().ScaleTime(scale);
  Get().client_sim_->GetSimTime().ScaleTime(scale);
  if (Get().view_) Get().view_->GetViewTime().ScaleTime(scale);
  Clock::SetTimeScale(scale);
}

void Service::SetServerFrameTime(int time_per_frame) {
  if (time_per_frame < 0) throw ArgumentException("Invalid time per frame");
  Get().server_sim_->GetSimTime().SetTimePerFrame(static_cast<uint32_t>(time_per_frame));
}

void Service::SetBackendTime(std::unique_ptr<BackendTimeEngine> time) {
  Get().backend_time_ = std::move(time);
}
void Service::SetTrueTime(std::unique_ptr<TrueTimeEngine> time) {
  Get().true_time_ = std::move(time);
}
void Service::SetTrueTimers(std::unique_ptr<TrueTimerManager> timers) {
  Get().true_timers_ = std::move(timers);
}
void Service::SetTrueSystems(std::unique_ptr<TrueSystemManager> systems) {
  Get().true_systems_ = std::move(systems);
}
void Service::SetView(std::unique_ptr<View> view) { Get().view_ = std::move(view); }
void Service::SetUserInput(std::unique_ptr<InputManager> input) {
  Get().user_input_ = std::move(input);
}
void Service::SetWebManager(std::unique_ptr<IWebManager> manager) {
  Get().web_manager_ = std::move(manager);
}

void Service::SetScriptManager(std::unique_ptr<ScriptManager> manager) {
  Get().script_manager_ = std::move(manager);
}
AssetManager& Service::GetAssets() { return GetAssetManager(); }
void Service::SetAssetManager(std::unique_ptr<EntityAssetManager> manager) {
  Get().asset_manager_ = std::move(manager);
}
void Service::SetLang(std::unique_ptr<Lang> lang) { Get().lang_ = std::move(lang); }
void Service::SetContentDatabase(std::unique_ptr<ContentDatabase> database) {
  Get().content_database_ = std::move(database);
}

void Service::InitializeStateMachine(int state_changed_event_id) {
  Get().state_machine_ = std::make_unique<StateMachine>(state_changed_event_id);
}

void Service::SetFileLogAppender(std::shared_ptr<FileLogAppender> appender) {
  Get().file_log_appender_ = std::move(appender);
}

}  // namespace Pellix::inline Services
