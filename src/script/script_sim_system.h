#pragma once

#include "entities/system.h"
#include "game/event_observers.h"

namespace Vantor {

/// Starts the scripts of entities: queued ones, and those of abilities and weapons at each use.
class ScriptSimSystem final : public SimSystem {
 public:
  ScriptSimSystem() : SimSystem(SystemId::ScriptSim) {}

  /// Before this call, queued scripts wait.
  void StartScripts() { has_started_ = true; }

  void OnSimTime(uint32_t dt) override;

 private:
  void OnSystemRegistered() override;
  void OnSystemUnregistered() override { events_.Clear(); }
  void OnSystemSimTime(uint32_t dt, Entity& entity) override;

  bool has_started_ = false;
  EventObservers events_;
};

}  // namespace Vantor
