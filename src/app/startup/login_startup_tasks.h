#pragma once

#include "app/startup/startup_step.h"

namespace Vantor {

/// Creates the connection to the backend, and waits until it has logged in. The connection itself
/// reports errors.
class LoadPlayerStartupTask final : public StartupTask {
 public:
  bool OnStart() override;
  bool OnProgress(float dt) override;
};

/// Applies the settings that the backend may set, except for those that the user has chosen.
void LoadTarvoSettings(const OnStepDone& done);

}  // namespace Vantor
