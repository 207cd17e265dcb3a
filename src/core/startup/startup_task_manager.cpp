/*
 * Drives the start-up tasks from the true-time clock, one call of `OnTrueFrameTime` per frame. The
 * first task in an empty queue registers the manager as an observer. Each frame steps the current
 * task, reports its progress and, if it is finished, releases it, so the next one starts a frame
 * later.
 */
#include "core/startup/startup_task_manager.h"

#include <utility>

#include "core/host/service.h"
#include "core/time/true_time_engine.h"
#include "platform/system/clock.h"

namespace Pellix::inline StartupTasks {

StartupTaskManager::StartupTaskManager() : last_time_(Clock::GetRealTime()) {}

StartupTaskManager::~StartupTaskManager() { StopStartup(); }

void StartupTaskManager::AddTask(float start_percentage, std::shared_ptr<StartupTask> task) {
  if (!task) return;
  task->start_percentage_ = start_percentage;
  task->end_percentage_ = start_percentage;
  task->percentage_ = start_percentage;
  if (tasks_.empty()) {
    clock_ = &Service::GetTrueTime();
    clock_->RegisterFrameTimeObserver(this);
  }
  tasks_.push_back(std::move(task));
}

void StartupTaskManager::StopStartup() {
  if (clock_) clock_->UnregisterFrameTimeObserver(this);
}

void StartupTaskManager::OnTrueFrameTime(float dt) {
  if (!current_task_ && tasks_.empty()) {
    StopStartup();
    OnAllStartupTasksComplete();
    return;
  }
  bool is_finished = false;
  try {
    is_finished = StepCurrentTask(dt);
  } catch (const std::exception& exception) {
    // Later tasks need the work that this one hasn't finished.
    StopStartup();
    // Must be called inside the handler, since the default implementation rethrows with a bare
    // `throw`.
    OnStartupTaskFailed(*current_task_, exception);
    return;
  }
  if (is_finished) current_task_->percentage_ = current_task_->end_percentage_;
  OnStartupTaskProgress(*current_task_);
  if (is_finished) FinishCurrentTask();
}

bool StartupTaskManager::StepCurrentTask(float dt) {
  if (current_task_) return current_task_->OnProgress(dt);
  current_task_ = std::move(tasks_.front());
  tasks_.pop_front();
  // Fixed when the task starts: with starts at 0 and 40, the first task ends at 40 and the last at
  // 100.
  current_task_->end_percentage_ = tasks_.empty() ? 100 : tasks_.front()->percentage_;
  return current_task_->OnStart() || current_task_->OnProgress(dt);
}

void StartupTaskManager::FinishCurrentTask() {
  const float now = Clock::GetRealTime();
  // With 3 seconds since the last completion, 1 of them in the background, the task took 2.
  current_task_->elapsed_duration_ = now - last_time_ - background_time_;
  last_time_ = now;
  background_time_ = 0;
  OnStartupTaskComplete(*current_task_);
  current_task_.reset();
}

}  // namespace Pellix::inline StartupTasks
