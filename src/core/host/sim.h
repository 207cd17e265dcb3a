#pragma once

#include <cstdint>
#include <memory>

namespace Pellix {

class EventManager;
class ScriptEventManager;
class SimRand;
class SimSystemManager;
class SimTimeEngine;
class SimTimerManager;
struct ScriptSimManager;

inline namespace Services {

/// What each simulation has for itself, such as its clock. The game's derived class adds the
/// managers of a battle.
class Sim {
 public:
  Sim();
  Sim(const Sim&) = delete;
  Sim& operator=(const Sim&) = delete;
  virtual ~Sim();

  /// Creates all members. `sim_frame_time`: the step in milliseconds, 0 for one step a frame.
  void Initialize(bool is_server, uint32_t sim_frame_time, double start_time);

  /// The authoritative simulation is the server's or, without a network, the client's.
  bool IsServer() const { return is_server_; }
  bool IsClient() const { return !is_server_; }

  // These exist after `Initialize`.
  EventManager& GetEventManager() const { return *event_manager_; }
  /// For events that scripts send to each other.
  ScriptEventManager& GetScriptEventManager() const { return *script_event_manager_; }
  ScriptSimManager& GetScriptSimManager() const { return *script_sim_manager_; }
  SimRand& GetSimRand() const { return *sim_rand_; }
  SimTimeEngine& GetSimTime() const { return *sim_time_; }
  SimTimerManager& GetSimTimers() const { return *sim_timers_; }
  SimSystemManager& GetSimSystems() const { return *sim_systems_; }

 private:
  bool is_server_ = false;
  std::unique_ptr<EventManager> event_manager_;
  std::unique_ptr<ScriptEventManager> script_event_manager_;
  std::unique_ptr<ScriptSimManager> script_sim_manager_;
  std::unique_ptr<SimRand> sim_rand_;
  std::unique_ptr<SimTimeEngine> sim_time_;
  std::unique_ptr<SimTimerManager> sim_timers_;
  std::unique_ptr<SimSystemManager> sim_systems_;
};

}  // namespace Services
}  // namespace Pellix
