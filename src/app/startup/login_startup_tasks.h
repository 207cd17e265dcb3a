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

/// Lays the backend's settings over all that the user has not chosen.
void LoadTarvoSettings(const OnStepDone& done);

}  // namespace Vantor
