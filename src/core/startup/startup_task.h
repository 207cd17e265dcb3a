#pragma once

#include <memory>
#include <string>

#include "platform/scenes/object.h"

namespace Pellix::inline StartupTasks {

/// One step of the program's start. It owns a slice of a progress scale from 0 to 100.
class StartupTask : public Object {
 public:
  /// Called once, when the task's turn comes. True means that the task is finished already.
  virtual bool OnStart() { return false; }
  /// Called each frame, with the real seconds since the last one, until it returns true.
  virtual bool OnProgress(float dt) {
    static_cast<void>(dt);
    return true;
  }

  /// For logs and measurements; by default the name of its class.
  virtual std::string GetName() const;
  float GetStartPercentage() const { return start_percentage_; }
  float GetEndPercentage() const { return end_percentage_; }
  float GetPercentage() const { return percentage_; }
  const std::string& GetDescription() const { return description_; }
  /// Real seconds that the finished task took, without those that the program spent in the
  /// background.
  float GetElapsedDuration() const { return elapsed_duration_; }

 protected:
  /// Sets the progress of the whole start-up, 0 to 100.
  void SetPercentage(float percentage) { percentage_ = percentage; }
  /// For work whose progress is unknown: divides the task's slice into `sections` equal parts,
  /// quickly fills the part with the index `section`, and stops at its end.
  void CreepOn(float dt, int section = 0, int sections = 1);
  void SetDescription(std::string description) { description_ = std::move(description); }

 private:
  friend class StartupTaskManager;

  float start_percentage_ = 0;
  float end_percentage_ = 0;
  float percentage_ = 0;
  float elapsed_duration_ = 0;
  std::string description_;
};

/// A task whose work may continue while later tasks run.
class IAsyncStartupTask {
 public:
  virtual ~IAsyncStartupTask() = default;
  virtual bool IsDone() const = 0;
  /// Finishes the work on the main thread. `AwaitStartupTask` calls it once `IsDone` is true.
  virtual void Complete() = 0;
};

/// Delays the tasks after it until the work that another task has started is done.
class AwaitStartupTask final : public StartupTask {
 public:
  explicit AwaitStartupTask(std::shared_ptr<IAsyncStartupTask> task) : task_(std::move(task)) {}

  bool OnProgress(float dt) override;

 private:
  std::shared_ptr<IAsyncStartupTask> task_;
};

}  // namespace Pellix::inline StartupTasks
