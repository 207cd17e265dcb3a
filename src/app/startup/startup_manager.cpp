/*
 * Lays down the order of the whole start-up and reacts as the tasks run. The constructor queues
 * the tasks and disables the player's input, which is enabled again when all of them are complete.
 * `Do`, `Finish` and `Begin` wrap plain functions as steps: the first for work that ends at once,
 * the second for work that the start-up waits for, and the third for work that runs on while later
 * tasks start. The callbacks at the end share `task_since_`, `haste_` and `background_`, which
 * follow the current task and the time spent in the background.
 */
#include "app/startup/startup_manager.h"

#include "app/startup/alliance_startup_task.h"
#include "app/startup/asset_startup_tasks.h"
#include "app/startup/content_startup_tasks.h"
#include "app/startup/login_startup_tasks.h"
#include "app/startup/manager_startup_tasks.h"
#include "app/startup/manifest_startup_tasks.h"
#include "app/startup/presentation_startup_tasks.h"
#include "app/startup/qos_startup_task.h"
#include "app/startup/quality_settings_startup_task.h"
#include "app/startup/string_startup_tasks.h"
#include "app/startup/system_startup_tasks.h"
#include "app/startup/ui_startup_tasks.h"
#include "camera_input/input_manager.h"
#include "core/logging/debug.h"
#include "game/fatal_error.h"
#include "platform/system/clock.h"

namespace Vantor {

// Each number is the progress in percent that the title screen shows when the task begins.
void StartupManager::AddTasks() {
  using enum StartupStep::Scope;
  // clang-format off

  // Needed by everything else
  Do(0, "SystemInitStartupTask", Everywhere, InitializeSystem);
  Finish(3, "LocalDependencyManifestStartupTask", Everywhere, LoadUIManifest);
  Do(4, "SettingsStartupTask", Everywhere, LoadSettings);
  Do(5, "ReloadStartupTask", Everywhere, CreateReloadManager);
  Do(5.5F, "PlatformStartupTask", Everywhere, CreatePlatformController);
  Finish(6, "EmbeddedStringsStartupTask", DeviceOnly, LoadEmbeddedStrings);

  Finish(7, "TitleScreenStartupTask", DeviceOnly, OpenTitleScreen);

  Do(8, "InstallTrackingStartupTask", Everywhere, StartInstallTracking);
  Do(9, "EnvironmentSelectionStartupTask", Everywhere, SelectEnvironment);

  // The backend
  Add<LoadPlayerStartupTask>(27);
  // The task is kept in a variable because an `AwaitStartupTask` near the end waits for it. The
  // shapes and the downloader are handled in the same way.
  const auto regions = Add<QosStartupTask>(52);
  // Asks the backend for its settings, so it must come after `LoadPlayerStartupTask`, which waits
  // for the login.
  Finish(55, "TarvoSettingsStartupTask", DeviceOnly, LoadTarvoSettings);

  // The content
  const auto content_auth = Add<ContentAuthStartupTask>(61);
  // Gets the authorisation task itself rather than its options, because those are only settled
  // when that task runs.
  Add<ContentManagerStartupTask>(62, content_auth);
  Add<AssetManifestStartupTask>(63);
  const auto shapes = Add<AssetSimDataStartupTask>(65);
  Add<PatchStartupTask>(66);
  // No later task waits for these three. Each keeps itself alive until its file has arrived.
  Add<ContentsManifestStartupTask>(70, ContentsManifestStartupTask::MAPS);
  Add<ContentsManifestStartupTask>(71, ContentsManifestStartupTask::SCRIPTS);
  Add<ContentsManifestStartupTask>(72, ContentsManifestStartupTask::BEHAVIORS);
  Do(73, "LoggingStartupTask", Everywhere, ConfigureLogging);

  Do(74, "BILoggingStartupTask", DeviceOnly, StartMarketingAnalytics);
  Do(75, "NotificationStartupTask", DeviceOnly, StartNotifications);

  Add<AllianceStartupTask>(77);

  Finish(80, "AudioStartupTask", DeviceOnly, LoadAudio);

  // The assets
  Add<ExternalStringsStartupTask>(85);
  Finish(88, "DependencyManifestStartupTask", Everywhere, LoadWebServerManifest);
  // Reads names from the rows of the content, so it must come after `PatchStartupTask`.
  Do(89, "ManifestPopulationStartupTask", Everywhere, PopulateManifest);
  Do(91, "EmbeddedAssetsStartupTask", Everywhere, ReclassifyEmbeddedAssets);
  Do(92, "PersistentAssetsStartupTask", DeviceOnly, LoadPersistentAssets);

  // The notice may stay open while the next tasks load. The matching wait at 98.5 keeps the game
  // from starting behind it.
  const auto disclosure = Begin(93, "IapDisclosureStartupTask", DeviceOnly, ShowIapDisclosure);

  const auto downloader = Add<BackgroundContentDownloaderStartupTask>(95);

  // The managers
  Do(95.5F, "RenderingStartupTask", Everywhere, CreateRenderingManagers);
  // Must follow `RenderingStartupTask`, as the player's answer is applied to the rendering
  // manager.
  const auto quality = Begin(95.8F, "QualitySettingsStartupTask", DeviceOnly, OfferLowerQuality);
  Do(96, "PerformanceMonitoringStartupTask", Everywhere, StartPerformanceMonitoring);

  // Must come before `EnterFirstState`, which uses the state transitioner that is created here.
  Do(96.5F, "GeneralStartupTask", Everywhere, CreateGameManagers);

  const auto ui = Begin(97, "UIStartupTask", DeviceOnly, CreateUIManagers);

  // Waits for tasks that run in the background
  Add<AwaitStartupTask>(97.2F, regions);
  Add<AwaitStartupTask>(97.4F, downloader);
  Add<AwaitStartupTask>(97.6F, shapes);
  Add<WaitStartupTask>(97.8F, "WaitForQualitySettingsStartupTask", quality, ProfilerRegionId::QualitySettings);
  Add<WaitStartupTask>(98, "WaitForUIStartupTask", ui);
  Add<WaitStartupTask>(98.5F, "WaitForIapDisclosureStartupTask", disclosure, ProfilerRegionId::IapDisclosure);

  // Must stay last: it enters a battle or the home screen, which need the managers, and the waits
  // above have to be over.
  Do(99, "FinalPrepStartupTask", Everywhere, EnterFirstState);
  // clang-format on
}

// The time is taken here so that the first task has a start to be measured from; after that, each
// completed task sets it anew.
StartupManager::StartupManager() : task_since_(Clock::GetRealTime()) {
  AddLogAppenders();
  AddTasks();
  Service::GetUserInput().IncDisable();
}

// Gives a plain function the form that `StartupStep` expects by calling `done` right after the
// work. The step is over when the function returns, so there is nothing to await.
void StartupManager::Do(float percentage, const char* name, Scope scope, void (*work)()) {
  const auto work_at_once = [work](const OnStepDone& done) {
    work();
    done();
  };
  Add<StartupStep>(percentage, name, scope, work_at_once, /*is_awaited=*/false);
}

void StartupManager::Finish(float percentage, const char* name, Scope scope,
                            void (*work)(const OnStepDone&)) {
  Add<StartupStep>(percentage, name, scope, work, /*is_awaited=*/true);
}

// Returns the step so that a `WaitStartupTask` can be queued for it later. A step whose result is
// dropped is not waited for.
std::shared_ptr<StartupStep> StartupManager::Begin(float percentage, const char* name, Scope scope,
                                                   void (*work)(const OnStepDone&)) {
  return Add<StartupStep>(percentage, name, scope, work, /*is_awaited=*/false);
}

void StartupManager::OnStartupTaskProgress(StartupTask& task) {
  // A task that takes longer waits for the player or for other machines, not for frames.
  constexpr float kLongestLoad = 3;
  // A task that began at 10 s loses the haste once the clock is past 13 s. It stays off until a
  // task completes, as `task_since_` does not change before that.
  if (Clock::GetRealTime() - task_since_ > kLongestLoad) haste_.reset();
  SendClientEvent(EventId::StartupTaskProgressChanged, task);
}

void StartupManager::OnStartupTaskComplete(StartupTask& task) {
  task_since_ = Clock::GetRealTime();
  // Brings the haste back for the next task if the last one was slow enough to lose it.
  if (!haste_) haste_.emplace();
  // The first task creates the event manager.
  if (!background_) {
    // Adds each absence to the total: leaving at 100 and returning at 130 adds 30 seconds. The
    // callback holds `this`, so `background_` must not outlive the manager.
    background_.emplace(
        [this](float left, float now) { SetBackgroundTime(GetBackgroundTime() + now - left); });
  }
  Debug::LogFormat(LogChannel::Loading, "{0} took {1:F2} s", task.GetName(),
                   task.GetElapsedDuration());
  SendClientEvent(EventId::StartupTaskCompleted, task);
}

void StartupManager::OnStartupTaskFailed(StartupTask& task, const std::exception& exception) {
  // The haste ends before the error is reported, since no further loading follows.
  haste_.reset();
  FailFatally(FatalErrorEnum::StartupTask, Format("{0}: {1}", task.GetName(), exception.what()));
}

void StartupManager::OnAllStartupTasksComplete() {
  // Absences after the start-up no longer count towards the background time.
  background_.reset();
  haste_.reset();
  // Balances the `IncDisable` of the constructor. The two must stay paired, or the player's input
  // would remain disabled.
  Service::GetUserInput().DecDisable();
  Debug::LogInfoFormat("Started in {0:F2} s", Clock::GetRealTime());
}

}  // namespace Vantor
