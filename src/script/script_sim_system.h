#pragma once

#include "entities/system.h"
#include "game/event_registration.h"

namespace Vantor {

/// Starts the scripts of entities: those that are due, and those that belong to an ability or shot.
class ScriptSimSystem final : public SimSystem, public IEventObserver {
 public:
  ScriptSimSystem() : SimSystem(SystemId::ScriptSim) {}

  /// From here on scripts may start by themselves; before, they stay due.
  void StartScripts() { has_started_ = true; }

  void OnSimTime(uint32_t dt) override;

 private:
  void OnSystemRegistered() override { registration_.Begin(); }
  void OnSystemUnregistered() override { registration_.End(); }
  void OnSystemSimTime(uint32_t dt, Entity& entity) override;
  EatResponse OnEvent(int id, Object* cookie) override;

  static constexpr EventId START_EVENTS[] = {
      EventId::AbilityActivated, EventId::CoverAbilityActivated, EventId::WeaponShotFired};
  EventRegistration registration_{this, START_EVENTS};
  bool has_started_ = false;
};

}  // namespace Vantor
