#pragma once

#include "core/startup/startup_task.h"
#include "core/vantor.h"
#include "game/event_observers.h"

namespace Vantor {

/// Creates the alliance manager, and loads the player's alliance.
class AllianceStartupTask final : public StartupTask {
 public:
  bool OnStart() override;
  bool OnProgress(float) override { return is_done_; }

 private:
  bool is_done_ = false;
  EventObservers events_;
};

}  // namespace Vantor
