/*
 * Creates the event manager and the state machine, loads the settings and applies them to the
 * logs, each in a start-up task that does its work within OnStart. LoggingStartupTask reads the
 * settings, so SettingsStartupTask has to run before it. The file appender is added when the first
 * task is constructed, and whether it stays is decided only when the logs are configured.
 */
#include "app/system_startup_tasks.h"

#include "content/configs/settings.h"
#include "core/host/service.h"
#include "core/logging/debug.h"
#include "core/logging/engine_log_appender.h"
#include "core/logging/file_log_appender.h"
#include "game/event_id.h"
#include "platform/bundles/bundle_cache.h"
#include "platform/scenes/application.h"
#include "platform/system/folders.h"
#include "platform/system/preferences.h"

namespace Vantor {

using Pellix::EngineLogAppender;
using Pellix::FileLogAppender;
using Pellix::LogChannel;
using Pellix::Service;

// Done in the constructor rather than in OnStart, so that lines logged before the first task
// starts reach the file appender too.
SystemInitStartupTask::SystemInitStartupTask() {
  Debug::AddLogAppender(FileLogAppender::GetInstance());
}

bool SystemInitStartupTask::OnStart() {
  Service::InitializeEventManager(static_cast<int>(EventId::Count));
  Service::InitializeStateMachine(static_cast<int>(EventId::GameStateChanged));
  return true;
}

bool SettingsStartupTask::OnStart() {
  Settings& settings = Settings::GetInstance();
  settings.LoadPreferences();
  settings.LoadLaunchParameters(Pellix::Application::GetArguments());
  // Widened before the shift: 2048 megabytes become 2147483648 bytes, one more than a signed
  // 32-bit number can hold.
  Pellix::BundleCache::SetMaxBytes(int64_t{settings.ContentCacheMegabytes} << 20);
  return true;
}

static void ActivateLogFile() {
  const auto file = FileLogAppender::GetInstance();
  const bool is_wanted = Settings::GetInstance().LogFile;
  if (is_wanted && file->Activate()) return;
  if (!is_wanted) file->Close();
  // Reached when the file is unwanted or could not be activated. The removal comes before the
  // warning, so that the warning isn't sent to an appender without a file.
  Debug::RemoveLogAppender(file);
  if (is_wanted) {
    Debug::LogWarningFormat("There is no log file: {0} cannot be written",
                            Pellix::Folders::GetData());
  }
}

bool LoggingStartupTask::OnStart() {
  const std::string appenders = Pellix::Preferences::GetText(Constants::LOG_CONFIG);
  if (!appenders.empty()) Debug::DeserializeAppenders(appenders);

  const Settings& settings = Settings::GetInstance();
  Debug::DisableChannel(LogChannel::Loading);
  // A setting that is false leaves its channel as it is. Only Loading was switched off above, so
  // only Loading depends wholly on its setting.
  for (const auto& [channel, is_on] : {std::pair(LogChannel::Network, settings.LogNetwork),
                                       std::pair(LogChannel::Transport, settings.LogTransport),
                                       std::pair(LogChannel::Script, settings.LogScripts),
                                       std::pair(LogChannel::Persistence, settings.LogPersistence),
                                       std::pair(LogChannel::Bandwidth, settings.LogBandwidth),
                                       std::pair(LogChannel::Loading, settings.LogLoading)}) {
    if (is_on) Debug::EnableChannel(channel);
  }
  ActivateLogFile();
  const auto console = EngineLogAppender::GetInstance();
  if (settings.EnableAutomation) {
    console->Context = "UserNumber" + std::to_string(settings.UserNumber);
  }
  // Removed after ActivateLogFile, so that its warning can still reach the console.
  if (!settings.LogEngine) Debug::RemoveLogAppender(console);
  return true;
}

}  // namespace Vantor
