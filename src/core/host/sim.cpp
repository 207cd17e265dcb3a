#include "core/host/sim.h"

#include "core/events/event_manager.h"
#include "core/time/sim_time_engine.h"
#include "core/time/timer_manager.h"
#include "core/utils/sim_rand.h"
#include "entities/system_manager.h"
#include "script/script_event_manager.h"
#include "script/script_sim_manager.h"

namespace Pellix::inline Services {

Sim::Sim() = default;
Sim::~Sim() = default;

void Sim::Initialize(bool is_server, uint32_t sim_frame_time, double start_time) {
  is_server_ = is_server;
  event_manager_ = std::make_unique<EventManager>();
  script_event_manager_ = std::make_unique<ScriptEventManager>();
  script_sim_manager_ = std::make_unique<ScriptSimManager>();
  sim_rand_ = std::make_unique<SimRand>();
  sim_time_ = std::make_unique<SimTimeEngine>(sim_frame_time, start_time);
  sim_timers_ = std::make_unique<SimTimerManager>();
  sim_systems_ = std::make_unique<SimSystemManager>();
  // In every step the timers fire before the systems.
  sim_time_->RegisterSimTimeObserver(sim_timers_.get());
  sim_time_->RegisterSimTimeObserver(sim_systems_.get());
}

}  // namespace Pellix::inline Services
