#pragma once

#include <optional>

#include "core/events/event_manager.h"
#include "core/startup/startup_task_manager.h"

namespace Vantor {

/// The game's start: which tasks run, in which order, and who is told. The player can do nothing
/// until the last is done.
class StartupManager final : public Pellix::StartupTaskManager, public Pellix::IEventObserver {
 public:
  StartupManager();
  ~StartupManager() override;

 private:
  void OnStartupTaskProgress(Pellix::StartupTask& task) override;
  void OnStartupTaskComplete(Pellix::StartupTask& task) override;
  void OnAllStartupTasksComplete() override;
  Pellix::EatResponse OnEvent(int id, Pellix::Object* cookie) override;

  void ObserveBackground();
  void StopObserving();

  Pellix::EventManager* observed_events_ = nullptr;  // While registered.
  std::optional<float> paused_since_;  // Real time, while the program is in the background.
};

}  // namespace Vantor
