#include "core/host/timers.h"

namespace Pellix {

void OwnedTimer::Stop() {
  const uint32_t id = std::exchange(id_, TimerId::INVALID);
  if (TimerManager* manager = manager_.Get()) manager->KillTimer(id);
}

void OwnedTimer::Trigger() {
  if (!IsRunning()) return;
  repeats_ = false;
  manager_->TriggerKillTimer(id_);
}

void OwnedTimer::Keep(TimerManager& manager, uint32_t id) {
  manager_ = &manager;
  id_ = id;
}

SimTimerManager& GetCurrentSimTimers() { return Service::GetSim().GetSimTimers(); }
ViewTimerManager& GetViewTimers() { return Service::GetView().GetViewTimers(); }
TrueTimerManager& GetTrueTimers() { return Service::GetTrueTimers(); }

}  // namespace Pellix
