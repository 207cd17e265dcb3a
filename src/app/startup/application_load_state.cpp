/*
 * Measures the cold boot from entering this state to leaving it, and reports the time, memory,
 * battery and device figures on the way out. Leaving also lets background downloads resume, which
 * then no longer compete with the start-up.
 */
#include "app/startup/application_load_state.h"

#include "analytics/analytics.h"
#include "assets/background_downloader.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "game/payloads/loading_payloads.h"

namespace Vantor {

void ApplicationLoadState::OnEnter() {
  Analytics::BeginRegion(ProfilerRegionId::ColdBoot);
  Analytics::MarkMemory(ProfilerMarkerId::ColdBootStartMemory);
  Analytics::MarkBattery(ProfilerMarkerId::ColdBootStartBattery);
}

void ApplicationLoadState::OnExit(IState*) {
  // The region is closed before anything else, so the reporting below is not counted. Without a
  // measured time, no finishing event is sent.
  if (const std::optional<float> seconds = Analytics::EndRegion(ProfilerRegionId::ColdBoot)) {
    TimingCookie timing;
    timing.ElapsedTime = *seconds;
    SendClientEvent(EventId::ApplicationFinishedLoading, timing);
  }
  Analytics::MarkMemory(ProfilerMarkerId::ColdBootEndMemory);
  // There is no downloader if its start-up task has not completed.
  if (const auto& downloader = GameService::Get().BackgroundDownloader) downloader->Resume();
  Analytics::MarkBattery(ProfilerMarkerId::ColdBootEndBattery);
  Analytics::LogKpi(KpiId::LoadTimeAppLaunchColdBootLogObject);
  Analytics::LogKpi(KpiId::EventCountSessionStartLogObject);
  Analytics::LogKpi(KpiId::MemoryUsageAppLaunchLogObject);
  Analytics::SetKpiTimerEnabled(true);
  Analytics::LogKpi(KpiId::BatteryUsageLogObject);
  Analytics::LogKpi(KpiId::NetworkModeLogObject);
  Analytics::LogDeviceQualityInfo();
}

}  // namespace Vantor
