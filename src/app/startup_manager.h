#pragma once

#include <optional>

#include "core/startup/startup_task_manager.h"
#include "game/event_registration.h"

namespace Vantor {

/// The game's start: which tasks run, in which order, and who is told. The player can do nothing
/// until the last is done.
class StartupManager final : public Pellix::StartupTaskManager, public Pellix::IEventObserver {
 public:
  StartupManager();

 private:
  void OnStartupTaskProgress(Pellix::StartupTask& task) override;
  void OnStartupTaskComplete(Pellix::StartupTask& task) override;
  void OnAllStartupTasksComplete() override;
  Pellix::EatResponse OnEvent(int id, Pellix::Object* cookie) override;

  static constexpr EventId BACKGROUND_EVENTS[] = {
      EventId::ApplicationGainedFocus, EventId::ApplicationLostFocus, EventId::ApplicationPaused,
      EventId::ApplicationResumed};
  EventRegistration background_{this, BACKGROUND_EVENTS};
  std::optional<float> paused_since_;  // Real time, while the program is in the background.
};

}  // namespace Vantor
