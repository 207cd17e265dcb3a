#pragma once

#include <functional>
#include <memory>
#include <string>

#include "analytics/profiler_ids.h"
#include "core/startup/startup_task.h"
#include "core/vantor.h"

namespace Vantor {

/// Reports that a step is done. May be called at once, later, or after the start-up was destroyed.
using OnStepDone = std::function<void()>;

/// A start-up task that calls one function.
class StartupStep final : public StartupTask, public IAsyncStartupTask {
 public:
  using Work = std::function<void(const OnStepDone&)>;
  enum class Scope { Everywhere, DeviceOnly };

  /// `is_awaited`: the next task starts only when `work` has reported that it is done.
  StartupStep(std::string name, Scope scope, Work work, bool is_awaited)
      : name_(std::move(name)), scope_(scope), work_(std::move(work)), is_awaited_(is_awaited) {}

  std::string GetName() const override { return name_; }
  bool OnStart() override;
  bool OnProgress(float dt) override;
  bool IsDone() const override { return *is_done_; }
  void Complete() override {}

 private:
  std::string name_;
  Scope scope_;
  Work work_;
  bool is_awaited_;
  std::shared_ptr<bool> is_done_ = std::make_shared<bool>(false);
};

/// Delays the start-up until an earlier task is done. Unlike `AwaitStartupTask`, it doesn't call
/// `Complete` of that task. `region` measures a wait for the player, which the reported start-up
/// time leaves out.
class WaitStartupTask final : public StartupTask {
 public:
  WaitStartupTask(std::string name, std::shared_ptr<IAsyncStartupTask> task,
                  ProfilerRegionId region = ProfilerRegionId::Invalid)
      : name_(std::move(name)), task_(std::move(task)), region_(region) {}

  std::string GetName() const override { return name_; }
  bool OnStart() override;
  bool OnProgress(float dt) override;

 private:
  std::string name_;
  std::shared_ptr<IAsyncStartupTask> task_;
  ProfilerRegionId region_;
};

}  // namespace Vantor
