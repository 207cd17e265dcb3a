#include "analytics/analytics.h"

#include "analytics/crash_reporting_manager.h"
#include "analytics/device_profilers.h"
#include "analytics/structured_log_data_manager.h"
#include "analytics/vantor_profiler.h"
#include "core/collections/tuples.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "platform/scenes/behaviour.h"
#include "platform/system/clock.h"

namespace Vantor {

static VantorProfiler* FindProfiler() {
  return GameService::HasInstance() ? GameService::Get().Profiler.Get() : nullptr;
}

static StructuredLogDataManager* FindKpiRecords() {
  return GameService::HasInstance() ? GameService::Get().StructuredLogDataManager.Get() : nullptr;
}

void Analytics::BeginRegion(ProfilerRegionId id) {
  if (VantorProfiler* profiler = FindProfiler()) profiler->BeginRegion(id);
}

std::optional<float> Analytics::EndRegion(ProfilerRegionId id) {
  VantorProfiler* profiler = FindProfiler();
  const ProfilerRegion* region = profiler ? profiler->EndRegion(id) : nullptr;
  if (!region) return std::nullopt;
  return region->CalculateRange();
}

void Analytics::EndRegionDelayed(ProfilerRegionId id) {
  if (FindProfiler()) SendClientEvent(EventId::ProfilerRegionFinishDelayed, Boxed(id));
}

void Analytics::BeginCapture(ProfilerContextId id) {
  if (VantorProfiler* profiler = FindProfiler()) profiler->BeginSampleCapture(id);
}

void Analytics::EndCapture(ProfilerContextId id) {
  if (VantorProfiler* profiler = FindProfiler()) profiler->EndSampleCapture(id);
}

void Analytics::MarkMemory(ProfilerMarkerId id) {
  if (VantorProfiler* profiler = FindProfiler()) {
    profiler->Marker(id, MemoryProfiler::GetSystemMemoryMB());
  }
}

static Routine MarkMemorySnapshot(ProfilerMarkerId id, float delay) {
  const float due = Clock::GetRealTime() + delay;
  while (Clock::GetRealTime() < due) co_await NextFrame();
  Analytics::MarkMemory(id);
}

void Analytics::TakeTotalMemorySnapshotDelayed(ProfilerMarkerId id, float delay) {
  if (FindProfiler()) Service::GetRoutineFactory().StartRoutine(MarkMemorySnapshot(id, delay));
}

void Analytics::MarkBattery(ProfilerMarkerId id) {
  if (VantorProfiler* profiler = FindProfiler()) {
    profiler->Marker(id, BatteryProfiler::GetCurrentBatteryPercent());
  }
}

void Analytics::LogKpi(KpiId id) {
  if (StructuredLogDataManager* records = FindKpiRecords()) records->LogByType(id);
}

void Analytics::LogKpi(KpiId id, std::string_view value) {
  StructuredLogDataManager* records = FindKpiRecords();
  if (!records) return;
  StructuredLogObject& record = records->GetLogObject(id, true);
  record.SetValue(value);
  record.Log();
}

void Analytics::LogKpi(KpiId id, int64_t value) { LogKpi(id, std::to_string(value)); }

void Analytics::SetKpiTimerEnabled(bool is_enabled) {
  if (StructuredLogDataManager* records = FindKpiRecords()) records->TimerEnabled = is_enabled;
}

void Analytics::LogDeviceQualityInfo() { LogKpi(KpiId::DeviceQualitySettingsStructuredLogObject); }

void Analytics::LogHandledException(const std::exception& exception) {
  if (GameService::HasInstance() && GameService::Get().CrashReportingManager) {
    GameService::Get().CrashReportingManager->LogHandledException(exception);
  }
}

}  // namespace Vantor
