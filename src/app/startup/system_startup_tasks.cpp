/*
 * Sets up what the rest of the game runs on: logs, events, the profiler, settings, the device,
 * analytics and notifications. The functions share state through GameService, Settings and Debug,
 * so their order matters. LoadSettings has to run before StartNotifications and ConfigureLogging,
 * which read the settings. ConfigureLogging then keeps, limits or removes the appenders that
 * AddLogAppenders has put in place.
 */
#include "app/startup/system_startup_tasks.h"

#include "analytics/analytics.h"
#include "analytics/bi/bi_logging_manager.h"
#include "analytics/crash_reporting_manager.h"
#include "analytics/install_tracking_manager.h"
#include "analytics/memory_warnings.h"
#include "analytics/splunk_log_appender.h"
#include "analytics/structured_log_data_manager.h"
#include "analytics/vantor_profiler.h"
#include "app/reload_game_manager.h"
#include "app/startup/application_load_state.h"
#include "backend/client/connection/tarvo_client.h"
#include "backend/client/connection/tarvo_context.h"
#include "content/configs/auth_constants.h"
#include "content/configs/joined_host.h"
#include "content/configs/settings.h"
#include "core/logging/debug.h"
#include "core/logging/engine_log_appender.h"
#include "core/logging/file_log_appender.h"
#include "device/notification_event_handler.h"
#include "device/platform_controller.h"
#include "game/game_service.h"
#include "match/running_battle.h"
#include "network/transport/network_transport.h"
#include "platform/bundles/bundle_cache.h"
#include "platform/device/attribution_component.h"
#include "platform/device/plugin_activity.h"
#include "platform/scenes/application.h"
#include "platform/scenes/scene.h"
#include "platform/system/folders.h"
#include "platform/system/preferences.h"
#include "platform/text/text.h"

namespace Vantor {

// The hooks look up the client, the player and the battle at each call, because none of them need
// exist yet when the appender is made.
static SplunkLogAppender::Hooks GetBackendLogHooks() {
  SplunkLogAppender::Hooks hooks;
  hooks.IsLoggedIn = [] {
    const TarvoClient* client = TarvoClient::GetInstance();
    return client && client->IsLoggedIn();
  };
  hooks.Send = [](const std::string& level, const std::string& channel, const std::string& text) {
    TarvoClient::GetInstance()->Log(level, channel, text);
  };
  hooks.GetPlayerId = [] {
    const auto& context = GameService::Get().TarvoContext;
    return context ? context->PlayerId : "";
  };
  hooks.GetBattleMapId = [] {
    const RunningBattle* battle = RunningBattle::GetCurrent();
    return battle ? battle->GetMapCmsId() : "";
  };
  return hooks;
}

void AddLogAppenders() {
  Debug::AddLogAppender(FileLogAppender::GetInstance());
  const auto remote = std::make_shared<SplunkLogAppender>(GetBackendLogHooks());
  // Registered under a name, since ConfigureRemoteLog has to find the appender again by it.
  Debug::RegisterLogAppender(SplunkLogAppender::NAME, remote);
  Debug::AddLogAppender(remote);
}

void InitializeSystem() {
  GameService& game = GameService::Get();
  Service::InitializeEventManager(static_cast<int>(EventId::Count));
  // The structured log data manager is created inside the call because the profiler is given a
  // pointer to it. The hook returns no value while there is no transport, which differs from a
  // transport that has moved 0 bytes.
  game.Profiler.Create(&game.StructuredLogDataManager.Create()).GetTransportBytes =
      []() -> std::optional<int64_t> {
    const auto& transport = NetworkTransport::GetNetTransport();
    if (!transport) return std::nullopt;
    return transport->GetTotalBytes();
  };
  NativeMemoryCallback::Startup();
  game.CrashReportingManager->ObserveEvents();
  Service::InitializeStateMachine(static_cast<int>(EventId::GameStateChanged));
  Service::GetStateMachine()->SetState(std::make_shared<ApplicationLoadState>());
}

void LoadSettings() {
  Settings& settings = Settings::GetInstance();
  settings.LoadPreferences();
  settings.LoadLaunchParameters(Application::GetArguments());
  // The limit is set last, so that preferences and arguments can both change it. The value is
  // widened before the shift: 4096 megabytes become 4294967296 bytes, which 32 bits cannot hold.
  BundleCache::SetMaxBytes(int64_t{settings.ContentCacheMegabytes} << 20);
}

void CreateReloadManager() { GameService::Get().Keep<ReloadGameManager>(); }

void CreatePlatformController() { GameService::Get().DevicePlatformController.Create(); }

void StartInstallTracking() {
  GameService::Get().Keep<InstallTrackingManager>();
  constexpr const char* kName = "_Attribution Analytics";
  // An object of this name from an earlier call is kept, so no second one is made.
  if (Scene::Find(kName)) return;
  const Ref<SceneObject> object = SceneObject::Create(kName);
  // The object stays inactive until its component has the ids, so that the component is not active
  // without them.
  object->SetActive(false);
  const Ref<AttributionComponent> attribution = object->Add<AttributionComponent>();
  attribution->IosAppId = AuthConstants::ATTRIBUTION_APP_ID_IOS;
  attribution->AndroidAppId = AuthConstants::ATTRIBUTION_APP_ID_ANDROID;
  attribution->Incognito = true;
  object->SetActive(true);
}

void StartMarketingAnalytics() { GameService::Get().Keep<BILoggingManager>(); }

void StartNotifications() {
  NotificationHandler& device = PluginActivity::GetInstance().GetNotificationHandler();
  device.File =
      Settings::GetInstance().KeepsNotifications ? Folders::GetData() + "/notifications" : "";
  GameService::Get().Keep<NotificationEventHandler>(device);
}

void SelectEnvironment() {
  Analytics::BeginRegion(ProfilerRegionId::EnvironmentSelect);
  Analytics::EndRegion(ProfilerRegionId::EnvironmentSelect);
}

// Ends in one of three ways. A wanted file that can be activated stays among the appenders. An
// unwanted one is closed and removed. A wanted one that fails is removed, and only then is the
// warning logged, so that it goes to the remaining appenders.
static void ActivateLogFile() {
  const auto file = FileLogAppender::GetInstance();
  const bool is_wanted = Settings::GetInstance().LogFile;
  if (is_wanted && file->Activate()) return;
  if (!is_wanted) file->Close();
  Debug::RemoveLogAppender(file);
  if (is_wanted) {
    Debug::LogWarningFormat("There is no log file: {0} cannot be written", Folders::GetData());
  }
}

static void ConfigureRemoteLog() {
  const Settings& settings = Settings::GetInstance();
  const Debug::Appender remote = Debug::GetLogAppender(SplunkLogAppender::NAME);
  if (!remote) return;
  if (!settings.LogSplunk) Debug::RemoveLogAppender(remote);
  // From now on another machine's host gets only warnings and errors, not data of this machine,
  // unless the player has set `SplunkLogLevel`.
  if (!settings.IsHeadlessServer && !JoinedHost::IsOwn()) remote->SetLogLevel(LogLevel::Warning);
  // A player's machine without a chosen level keeps the level it has by now. A headless server
  // goes on even without one.
  if (!settings.IsHeadlessServer && settings.SplunkLogLevel.empty()) return;
  // Info remains if no level has the given name. Otherwise the loop replaces it, whatever the case
  // of the letters, so `warning` selects LogLevel::Warning.
  remote->SetLogLevel(LogLevel::Info);
  for (const LogLevel level : EnumTable<LogLevel>::GetValues()) {
    if (Text::EqualsIgnoreCase(EnumTable<LogLevel>::GetName(level), settings.SplunkLogLevel)) {
      remote->SetLogLevel(level);
    }
  }
}

void ConfigureLogging() {
  const std::string appenders = Preferences::GetText(Constants::LOG_CONFIG);
  // The saved appenders are restored first, so that the settings below have the last word.
  if (!appenders.empty()) Debug::DeserializeAppenders(appenders);

  const Settings& settings = Settings::GetInstance();
  // Loading is the one channel switched off here, and the list turns it on again if LogLoading is
  // set. The other settings can only turn a channel on: with LogNetwork false, Network stays as it
  // was.
  Debug::DisableChannel(LogChannel::Loading);
  for (const auto& [channel, is_on] : {std::pair(LogChannel::Network, settings.LogNetwork),
                                       std::pair(LogChannel::Transport, settings.LogTransport),
                                       std::pair(LogChannel::Script, settings.LogScripts),
                                       std::pair(LogChannel::Persistence, settings.LogPersistence),
                                       std::pair(LogChannel::Bandwidth, settings.LogBandwidth),
                                       std::pair(LogChannel::Loading, settings.LogLoading)}) {
    if (is_on) Debug::EnableChannel(channel);
  }
  ConfigureRemoteLog();
  ActivateLogFile();
  const auto console = EngineLogAppender::GetInstance();
  if (settings.EnableAutomation) {
    console->Context = "UserNumber" + std::to_string(settings.UserNumber);
  }
  // The console goes last, so that a warning about the log file can still reach it.
  if (!settings.LogEngine) Debug::RemoveLogAppender(console);
}

}  // namespace Vantor
