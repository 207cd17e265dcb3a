#pragma once

#include "core/startup/startup_task.h"
#include "core/vantor.h"

namespace Vantor {

/// Begins the `MapWalk`, and is over when its map is loaded or cannot be had.
class MapWalkStartupTask final : public StartupTask {
 public:
  bool OnStart() override;
  bool OnProgress(float dt) override;
};

/// Shows the `MapWalk`, where there is one and somebody to see it.
class MapWalkViewStartupTask final : public StartupTask {
 public:
  bool OnStart() override;
  bool OnProgress(float dt) override;
};

}  // namespace Vantor
