#include "core/host/sim.h"

#include "battle/battle_context.h"
#include "combat/buff_controller.h"
#include "core/events/event_manager.h"
#include "core/time/sim_time_engine.h"
#include "core/time/timer_manager.h"
#include "core/utils/sim_rand.h"
#include "entities/system_manager.h"
#include "loaders/script_sim_loader.h"
#include "loaders/sim_map.h"
#include "script/script_event_manager.h"

namespace Pellix::inline Services {

Sim::Sim() = default;
Sim::~Sim() = default;

void Sim::Initialize(bool is_server, uint32_t sim_frame_time, float start_time) {
  is_server_ = is_server;
  event_manager_ = std::make_unique<EventManager>();
  script_event_manager_ = std::make_unique<ScriptEventManager>();
  sim_rand_ = std::make_unique<SimRand>();
  sim_time_ = std::make_unique<SimTimeEngine>(sim_frame_time, start_time);
  sim_timers_ = std::make_unique<SimTimerManager>();
  sim_systems_ = std::make_unique<SimSystemManager>();
  // In every step the timers fire before the systems.
  sim_time_->RegisterSimTimeObserver(sim_timers_.get());
  sim_time_->RegisterSimTimeObserver(sim_systems_.get());
}

void Sim::SetScriptLoader(std::unique_ptr<Vantor::ScriptSimLoader> loader) {
  script_loader_ = std::move(loader);
}
void Sim::SetBuffController(std::unique_ptr<Vantor::BuffController> controller) {
  buff_controller_ = std::move(controller);
}
void Sim::SetBattleContext(std::unique_ptr<Vantor::BattleContext> context) {
  battle_context_ = std::move(context);
}
void Sim::SetMap(std::unique_ptr<Vantor::SimMap> map) { map_ = std::move(map); }

}  // namespace Pellix::inline Services
