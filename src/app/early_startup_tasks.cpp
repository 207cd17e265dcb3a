/*
 * Attaches the file log while the first task is constructed, sets up events and states when that
 * task starts, and opens the log file in a task of its own.
 */
#include "app/early_startup_tasks.h"

#include "core/host/service.h"
#include "core/logging/debug.h"
#include "core/logging/file_log_appender.h"
#include "entities/event_id.h"
#include "platform/folders.h"

namespace Vantor {

using Pellix::FileLogAppender;
using Pellix::Service;

SystemInitStartupTask::SystemInitStartupTask() {
  Debug::AddLogAppender(FileLogAppender::GetInstance());
}

bool SystemInitStartupTask::OnStart() {
  Service::InitializeEventManager(static_cast<int>(EventId::Count));
  Service::InitializeStateMachine(static_cast<int>(EventId::GameStateChanged));
  return true;
}

bool LoggingStartupTask::OnStart() {
  const auto file = FileLogAppender::GetInstance();
  if (!file->Activate()) {
    // Removed before the warning, so that the message goes only to appenders that work. Start-up
    // goes on without a file.
    Debug::RemoveLogAppender(file);
    Debug::LogWarningFormat("There is no log file: {0} cannot be written",
                            Pellix::Folders::GetData());
  }
  return true;
}

}  // namespace Vantor
