/*
 * Fills in progress within a task's slice, and lets one task wait for another's work.
 */
#include "core/startup/startup_task.h"

#include <algorithm>

#include "platform/scenes/type.h"

namespace Pellix::inline StartupTasks {

std::string StartupTask::GetName() const { return std::string(Type::Of(*this).GetShortName()); }

void StartupTask::CreepOn(float dt, int section, int sections) {
  constexpr float kSectionSeconds = 0.2F;
  const float width = (end_percentage_ - start_percentage_) / static_cast<float>(sections);
  if (width <= 0) return;
  const float start = start_percentage_ + width * static_cast<float>(section);
  // For a slice from 40 to 100 in two sections, section 1 starts at 70, and 0.1 seconds add 15,
  // giving 85.
  percentage_ =
      std::min(std::max(percentage_, start) + width * dt / kSectionSeconds, start + width);
}

bool AwaitStartupTask::OnProgress(float) {
  if (!task_->IsDone()) return false;
  task_->Complete();
  return true;
}

}  // namespace Pellix::inline StartupTasks
