#pragma once

namespace Vantor {

/// Before the first task, so that the first lines are not lost.
void AddLogAppenders();
/// Brings up what every later task relies on. From here on the host passes on pause, focus and
/// quit.
void InitializeSystem();
/// Preferences and launch arguments go over the settings' defaults.
void LoadSettings();
void CreateReloadManager();
void CreatePlatformController();
void StartInstallTracking();
void StartMarketingAnalytics();
void StartNotifications();
/// This build has one environment, so the wait for the choice that reports know is always empty.
void SelectEnvironment();
/// Decides where log texts go.
void ConfigureLogging();

}  // namespace Vantor
