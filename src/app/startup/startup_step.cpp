/*
 * Runs a function as a start-up task that learns through a shared flag when the work is done, and
 * lets another task wait for it.
 */
#include "app/startup/startup_step.h"

#include "analytics/analytics.h"
#include "content/configs/settings.h"

namespace Vantor {

bool StartupStep::OnStart() {
  if (scope_ == Scope::DeviceOnly && Settings::GetInstance().IsHeadlessServer) {
    *is_done_ = true;
  } else {
    // The callback shares ownership of the flag, so a report that arrives after this step is
    // destroyed still writes to live memory.
    work_([is_done = is_done_] { *is_done = true; });
  }
  return !is_awaited_;
}

bool StartupStep::OnProgress(float dt) {
  CreepOn(dt);
  return IsDone();
}

bool WaitStartupTask::OnStart() {
  if (task_->IsDone()) return true;
  if (region_ != ProfilerRegionId::Invalid) Analytics::BeginRegion(region_);
  return false;
}

bool WaitStartupTask::OnProgress(float) {
  if (!task_->IsDone()) return false;
  Analytics::EndRegion(region_);
  return true;
}

}  // namespace Vantor
