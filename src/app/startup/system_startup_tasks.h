#pragma once

namespace Vantor {

/// Called before the first task, so that the log's first lines are not lost.
void AddLogAppenders();
/// Creates what all later tasks rely on. From then on pause, focus and quit are sent as events.
void InitializeSystem();
/// Preferences and launch arguments override the settings' defaults.
void LoadSettings();
void CreateReloadManager();
void CreatePlatformController();
void StartInstallTracking();
void StartMarketingAnalytics();
void StartNotifications();
/// Only measures the choice, which takes no time, since this build has only one environment.
void SelectEnvironment();
/// Decides where log texts go.
void ConfigureLogging();

}  // namespace Vantor
