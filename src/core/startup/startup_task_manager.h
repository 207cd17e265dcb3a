#pragma once

#include <deque>
#include <exception>
#include <memory>

#include "core/startup/startup_task.h"
#include "core/time/time_observers.h"

namespace Pellix {

class TrueTimeEngine;

inline namespace StartupTasks {

/// Runs the steps of the program's start one at a time, in the order of adding. Each takes at least
/// one frame. A derived class adds the tasks and shows their progress.
class StartupTaskManager : public ITrueFrameTimeObserver {
 public:
  StartupTaskManager();
  StartupTaskManager(const StartupTaskManager&) = delete;
  StartupTaskManager& operator=(const StartupTaskManager&) = delete;
  virtual ~StartupTaskManager();

  void OnTrueFrameTime(float dt) override;
  /// Runs no more tasks. If none is waiting, the next `AddTask` restarts the manager.
  void StopStartup();

 protected:
  /// `start_percentage`: where the task's slice of the progress begins. It does not change the
  /// order.
  void AddTask(float start_percentage, std::shared_ptr<StartupTask> task);

  /// Seconds in the background, which do not count for the running task.
  float GetBackgroundTime() const { return background_time_; }
  void SetBackgroundTime(float seconds) { background_time_ = seconds; }

  /// Called in each frame of a task, also the last one, unless the task has thrown.
  virtual void OnStartupTaskProgress(StartupTask& task) { static_cast<void>(task); }
  virtual void OnStartupTaskComplete(StartupTask& task) { static_cast<void>(task); }
  /// The task has thrown, and no further one runs. By default the exception is rethrown.
  virtual void OnStartupTaskFailed(StartupTask& /*task*/, const std::exception& /*exception*/) {
    throw;
  }
  /// Called one frame after the last task is complete.
  virtual void OnAllStartupTasksComplete() {}

 private:
  bool StepCurrentTask(float dt);
  void FinishCurrentTask();

  std::deque<std::shared_ptr<StartupTask>> tasks_;
  std::shared_ptr<StartupTask> current_task_;
  TrueTimeEngine* clock_ = nullptr;  // Null until a task is added.
  float last_time_;
  float background_time_ = 0;
};

}  // namespace StartupTasks
}  // namespace Pellix
