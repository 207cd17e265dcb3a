/*
 * Runs one-shot script timers on top of the simulation's timers. Start resets the count, and
 * Resume creates a simulation timer for the time left. Pause saves the elapsed time and kills that
 * timer, so a later Resume goes on from there.
 */
#include "script/script_timer.h"

#include <algorithm>

#include "core/host/service.h"
#include "core/time/timer_manager.h"
#include "script/script.h"

namespace Pellix {

ScriptTimerBase::ScriptTimerBase(ScriptNode* node, Handler handler)
    : node_(node), handler_(handler), next_(node->timers_) {
  node->timers_ = this;
}

void ScriptTimerBase::Start(uint32_t delay) {
  Stop();
  is_running_ = true;
  delay_ = delay;
  elapsed_ = 0;
  if (node_->GetScript().IsRunning()) Resume();
}

void ScriptTimerBase::Stop() {
  Pause();
  is_running_ = false;
}

uint32_t ScriptTimerBase::GetElapsed() const {
  const SimTimerManager* manager = manager_.Get();
  return manager && id_ ? static_cast<uint32_t>(manager->GetTime() - start_) : elapsed_;
}

void ScriptTimerBase::Pause() {
  elapsed_ = GetElapsed();
  if (SimTimerManager* manager = manager_.Get()) manager->EnsureSimTimerKilled(id_);
  id_ = 0;
}

void ScriptTimerBase::Resume() {
  if (!is_running_ || id_) return;
  SimTimerManager& manager = Service::GetSim().GetSimTimers();
  manager_ = &manager;
  // With a delay of 1000 and 400 elapsed before a pause, the start moves back by 400 and 600 are
  // left.
  start_ = manager.GetTime() - elapsed_;
  const uint32_t left = delay_ - std::min(delay_, elapsed_);
  id_ = manager.CreateSimTimer(std::min(left, SimTimerManager::MAX_DELAY), false,
                               [this](uint32_t) { OnTime(); });
}

void ScriptTimerBase::OnTime() {
  elapsed_ = GetElapsed();
  // Cleared before the handler runs, so that the handler may start the timer again.
  id_ = 0;
  is_running_ = false;
  node_->Protect([this] { handler_(*node_, elapsed_); });
}

}  // namespace Pellix
