/*
 * Lines up the game's start-up tasks and turns their progress into events and log lines. Player
 * input is disabled from the constructor until the last task is done. From the first completed
 * task to the end of the start, the manager also watches pause and focus events and adds up the
 * time spent in the background.
 */
#include "app/startup_manager.h"

#include "app/content_startup_tasks.h"
#include "app/manifest_startup_tasks.h"
#include "app/system_startup_tasks.h"
#include "app/walk/walk_startup_tasks.h"
#include "camera_input/input_manager.h"
#include "core/host/service.h"
#include "core/logging/debug.h"
#include "game/event_id.h"
#include "platform/system/clock.h"

namespace Vantor {

using Pellix::Service;
using Pellix::StartupTask;

StartupManager::StartupManager() {
  AddTask(0, std::make_shared<SystemInitStartupTask>());
  AddTask(4, std::make_shared<SettingsStartupTask>());
  AddTask(6, std::make_shared<EmbeddedStringsStartupTask>());
  AddTask(62, std::make_shared<ContentManagerStartupTask>());
  AddTask(63, std::make_shared<AssetManifestStartupTask>());
  // Kept in a variable because the AwaitStartupTask below waits for this same task, which may
  // still be at work while the tasks between them run.
  const auto shapes = std::make_shared<AssetSimDataStartupTask>();
  AddTask(65, shapes);
  AddTask(66, std::make_shared<PatchStartupTask>());
  AddTask(73, std::make_shared<LoggingStartupTask>());
  AddTask(85, std::make_shared<ExternalStringsStartupTask>());
  AddTask(91, std::make_shared<EmbeddedAssetsStartupTask>());
  AddTask(97.6F, std::make_shared<Pellix::AwaitStartupTask>(shapes));
  AddTask(99, std::make_shared<MapWalkStartupTask>());
  AddTask(99.5F, std::make_shared<MapWalkViewStartupTask>());
  // Undone by the one DecDisable in OnAllStartupTasksComplete.
  Service::GetUserInput().IncDisable();
}

void StartupManager::OnStartupTaskProgress(StartupTask& task) {
  Service::GetClientEventManager().SendEvent(EventId::StartupTaskProgressChanged, &task);
}

void StartupManager::OnStartupTaskComplete(StartupTask& task) {
  background_.Begin();  // The first task makes the events.
  Debug::LogFormat(Pellix::LogChannel::Loading, "{0} took {1:F2} s", task,
                   task.GetElapsedDuration());
  Service::GetClientEventManager().SendEvent(EventId::StartupTaskCompleted, &task);
}

void StartupManager::OnAllStartupTasksComplete() {
  background_.End();
  Service::GetUserInput().DecDisable();
  Debug::LogInfoFormat("Started in {0:F2} s", Pellix::Clock::GetRealTime());
}

// The first event of leaving sets the start of a span, and the first event of return ends it. With
// focus lost at 10 s, a pause at 11 s, a resume at 15 s and focus gained at 16 s, 5 s are added at
// 15 s and nothing at 16 s.
Pellix::EatResponse StartupManager::OnEvent(int id, Pellix::Object*) {
  const auto event = static_cast<EventId>(id);
  const float now = Pellix::Clock::GetRealTime();
  if (event == EventId::ApplicationPaused || event == EventId::ApplicationLostFocus) {
    if (!paused_since_) paused_since_ = now;
  } else if (paused_since_) {
    SetBackgroundTime(GetBackgroundTime() + now - *paused_since_);
    paused_since_.reset();
  }
  return Pellix::EatResponse::NotEaten;
}

}  // namespace Vantor
