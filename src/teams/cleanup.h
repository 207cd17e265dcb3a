#pragma once

#include "entities/system.h"
#include "game/event_observers.h"

namespace Vantor {

/// How long a character stays when it is over with it.
class CleanupComponent final : public CustomComponent<CleanupComponent> {
 public:
  /// In milliseconds; with 0 it is never reported.
  void Initialize(uint32_t cleanup_time) { time_left_ = static_cast<int64_t>(cleanup_time); }
  void Flag() { is_flagged_ = true; }

  /// Once the entity has been flagged for its time, sends the event that leads to its destruction.
  void Update(uint32_t dt);

 private:
  void AddState(StateHash& hash) const override;
  void OnDetached(Entity&) override { time_left_ = 0, is_flagged_ = false; }

  int64_t time_left_ = 0;
  bool is_flagged_ = false;
};

/// Sees to it that the dead and the despawned leave. Entities need a cleanup component.
class CleanupSystem final : public SimSystem {
 public:
  CleanupSystem() : SimSystem(SystemId::Cleanup) {}

 private:
  void OnSystemRegistered() override;
  void OnSystemUnregistered() override { events_.Clear(); }
  void OnSystemSimTime(uint32_t dt, Entity& entity) override;

  EventObservers events_;
};

}  // namespace Vantor
