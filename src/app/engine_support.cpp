/*
 * Connects the host's callbacks to the game. `OnAwake` builds `Game` and what the rest relies on,
 * so it must run before `CreateCameras` and `OnStart`. Later callbacks adjust the clocks where
 * needed and pass the change on as a client event.
 */
#include "app/engine_support.h"

#include "analytics/crash_reporting_manager.h"
#include "app/game.h"
#include "app/startup/startup_manager.h"
#include "backend/client/connection/tarvo_client.h"
#include "backend/client/connection/tarvo_context.h"
#include "battle/flow/battle_manager.h"
#include "content/content_database.h"
#include "content/schema/game_schema.h"
#include "core/events/event_manager.h"
#include "core/host/view.h"
#include "core/time/sim_time_engine.h"
#include "core/time/view_time_engine.h"
#include "core/web/iweb_manager.h"
#include "game/event_id.h"
#include "game/fatal_error.h"
#include "game/game_service.h"

namespace Vantor::Services {

// Defined here because the `unique_ptr` members need `Game` and `StartupManager` as complete
// types.
EngineSupport::EngineSupport() = default;
EngineSupport::~EngineSupport() = default;

static void OnCrash(const std::exception_ptr& cause) {
  // A crash can come before the player is known or a client exists, so both are checked. The log
  // is flushed last, after the failure has been reported.
  const auto& player = GameService::Get().TarvoContext;
  FailFatally(FatalErrorEnum::Crash,
              Format("[PlayerId:{0}] Crash Requested: {1}", player ? player->PlayerId : "",
                     DescribeException(cause)));
  if (TarvoClient* client = TarvoClient::GetInstance()) client->FlushLog();
}

void EngineSupport::OnAwake() {
  // Comes first, because `Game` owns the locator that `GameService::Get()` returns on the next
  // line.
  game_ = std::make_unique<Game>();
  GameService::Get().CrashReportingManager.Create();
  Service::SetContentDatabase(std::make_unique<Pellix::ContentDatabase>(GetGameSchema()));
  Debug::Init();
  LoggedException::SetExceptionHandler(&OnCrash);
}

IEngineSupport::Cameras EngineSupport::CreateCameras() { return game_->CreateCameras(); }

void EngineSupport::OnStart() { startup_manager_ = std::make_unique<StartupManager>(); }

/// A mission does not catch up on the time for which the player was away.
static void ResetMissionTime(double now) {
  const auto& battle = GameService::Get().BattleManager;
  // Outside PvE battles both clocks are left alone. In one, simulation and view get the same
  // `now`, which keeps them in step.
  if (!battle || !battle->IsInPvEBattle()) return;
  Service::GetSim().GetSimTime().SetTime(now);
  Service::GetView().GetViewTime().SetTime(now);
}

void EngineSupport::OnPause(bool paused, double now) {
  // Runs on pausing as well as on resuming, and before the event, so that listeners already see
  // the corrected time.
  ResetMissionTime(now);
  Service::GetClientEventManager().SendEvent(paused ? EventId::ApplicationPaused
                                                    : EventId::ApplicationResumed);
}

void EngineSupport::OnFocus(bool has_focus, double now) {
  ResetMissionTime(now);
  Service::GetClientEventManager().SendEvent(has_focus ? EventId::ApplicationGainedFocus
                                                       : EventId::ApplicationLostFocus);
}

void EngineSupport::OnQuit() {
  // Covers the requests running at this point; one that a listener starts on `ApplicationQuit`
  // comes after it.
  Service::GetWebManager()->CancelAll();
  Service::GetClientEventManager().SendEvent(EventId::ApplicationQuit);
}

}  // namespace Vantor::Services
