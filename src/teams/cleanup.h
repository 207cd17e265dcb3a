#pragma once

#include "entities/system.h"
#include "game/event_observers.h"

namespace Vantor {

/// The delay until a dead or despawned character is removed. Characters of players stay.
class CleanupComponent final : public CustomComponent<CleanupComponent> {
 public:
  /// `cleanup_time`: the delay in milliseconds; 0 disables the removal.
  void Initialize(uint32_t cleanup_time) { time_left_ = static_cast<int64_t>(cleanup_time); }
  void Flag() { is_flagged_ = true; }

  /// Called in each step. When the delay after the entity's death or despawn is over, the
  /// authoritative simulation sends `EventId::CharacterReadiedForAuthoritativeDestroy`.
  void Update(uint32_t dt);

 private:
  void AddState(StateHash& hash) const override;
  void OnDetached(Entity&) override { time_left_ = 0, is_flagged_ = false; }

  int64_t time_left_ = 0;
  bool is_flagged_ = false;
};

/// Removes dead and despawned characters, except those of players.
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
