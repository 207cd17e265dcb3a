#pragma once

#include <memory>
#include <optional>
#include <utility>

#include "analytics/background_watch.h"
#include "app/startup/startup_step.h"
#include "core/startup/startup_task_manager.h"
#include "platform/scenes/application.h"

namespace Vantor {

/// The game's start: its tasks, their order, and their events. Until the last task is done, the
/// player can only answer the tasks' dialogs. A task that throws is a fatal failure.
class StartupManager final : public StartupTaskManager {
 public:
  StartupManager();

 private:
  using Scope = StartupStep::Scope;

  void AddTasks();
  /// Adds a task that is done when `work` returns.
  void Do(float percentage, const char* name, Scope scope, void (*work)());
  /// Adds a task. The next one starts only when `work` has reported that it is done.
  void Finish(float percentage, const char* name, Scope scope, void (*work)(const OnStepDone&));
  /// Adds a task that continues while later ones run. A later task must wait for the returned step.
  std::shared_ptr<StartupStep> Begin(float percentage, const char* name, Scope scope,
                                     void (*work)(const OnStepDone&));
  template <class Task, class... Arguments>
  std::shared_ptr<Task> Add(float percentage, Arguments&&... arguments) {
    auto task = std::make_shared<Task>(std::forward<Arguments>(arguments)...);
    AddTask(percentage, task);
    return task;
  }

  void OnStartupTaskProgress(StartupTask& task) override;
  void OnStartupTaskComplete(StartupTask& task) override;
  void OnStartupTaskFailed(StartupTask& task, const std::exception& exception) override;
  void OnAllStartupTasksComplete() override;

  std::optional<BackgroundWatch> background_;
  /// Removes the pauses between frames: each task takes at least one frame, a load several.
  std::optional<Application::Haste> haste_{std::in_place};
  /// The real time at which the current task began.
  float task_since_;
};

}  // namespace Vantor
