#pragma once

#include "core/startup/startup_task.h"

namespace Vantor {

/// Brings up what every later task relies on. From here on the host passes on pause, focus and
/// quit.
class SystemInitStartupTask final : public Pellix::StartupTask {
 public:
  /// Makes the log file's appender, so that the first lines are not lost.
  SystemInitStartupTask();
  bool OnStart() override;
};

/// Preferences and launch arguments go over the settings' defaults.
class SettingsStartupTask final : public Pellix::StartupTask {
 public:
  bool OnStart() override;
};

/// Decides where log texts go.
class LoggingStartupTask final : public Pellix::StartupTask {
 public:
  bool OnStart() override;
};

}  // namespace Vantor
