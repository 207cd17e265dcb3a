/*
 * Forwards the game's timings, memory and battery marks, KPI records and handled exceptions to the
 * managers that deal with them. The profiler and record calls look their manager up through
 * GameService each time and do nothing without it, so callers need no check of their own. The
 * benchmark ties both together: it rates the profiler's data, then either sends a record or stores
 * a preference. A flag on the profiler and another preference decide whether a battle is rated at
 * all.
 */
#include "analytics/analytics.h"

#include "analytics/crash_reporting_manager.h"
#include "analytics/device_profilers.h"
#include "analytics/performance_benchmark.h"
#include "analytics/structured_log_data_manager.h"
#include "analytics/vantor_profiler.h"
#include "camera_input/rendering/rendering_manager.h"
#include "content/configs/pref_constants.h"
#include "content/configs/settings.h"
#include "core/collections/tuples.h"
#include "core/logging/debug.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "game/game_utils.h"
#include "game/payloads/tutorial_payloads.h"
#include "platform/scenes/behaviour.h"
#include "platform/system/clock.h"
#include "platform/system/preferences.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/tutorial_ids.h"

namespace Vantor {

// Null before the service exists or while it has no profiler. HasInstance is tested first, so Get
// isn't called without an instance.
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

// Checks the clock once per frame, so the mark comes in the first frame at or after the due time:
// with 10.5 due and frames at 10.48 and 10.52, it is made at 10.52. MarkMemory then looks up the
// profiler again; if it has gone in the meantime, there is just no mark.
static Routine MarkMemorySnapshot(ProfilerMarkerId id, float delay) {
  const float due = Clock::GetRealTime() + delay;
  while (Clock::GetRealTime() < due) {
    co_await NextFrame();
  }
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
  StructuredLogObject& record = records->GetLogObject(id, /*calculates_value=*/true);
  record.SetValue(value);
  record.Log();
}

// The temporary string lives until the inner call returns, so the view of it stays valid while the
// record is set and logged.
void Analytics::LogKpi(KpiId id, int64_t value) { LogKpi(id, std::to_string(value)); }

void Analytics::SetKpiTimerEnabled(bool is_enabled) {
  if (StructuredLogDataManager* records = FindKpiRecords()) records->TimerEnabled = is_enabled;
}

void Analytics::LogDeviceQualityInfo() { LogKpi(KpiId::DeviceQualitySettingsStructuredLogObject); }

/// Whether simpler graphics would help, and the player may be asked.
static bool IsTooSlowForItsQuality(const PerformanceBenchmark& benchmark) {
  const float threshold = RenderingManager::GetResetQualitySettingsTierThreshold();
  // Both limits are excluded. A bad threshold logs an error and counts as not too slow, so the
  // benchmark is still recorded.
  if (threshold <= 0 || threshold >= 2) {
    Debug::LogErrorFormat("Reset quality settings threshold is out of expected range : {0}",
                          threshold);
    return false;
  }
  // The score has to be strictly below: at a threshold of 0.8, 0.79 passes and 0.8 doesn't. For
  // the ignore preference, its presence decides, whatever its value.
  return RenderingManager::GetRenderQualityTierSetting() != 0 &&
         GameUtils::GetGameConstantAsBool("RESET_QUALITY_SETTINGS_ENABLED") &&
         benchmark.NormalizedFpsScore < threshold &&
         !Preferences::Has(PrefConstants::PREF_IGNORE_QUALITY_SETTINGS_RESET);
}

void Analytics::LogPerformanceBenchmark(bool is_campaign_battle) {
  VantorProfiler* profiler = FindProfiler();
  StructuredLogDataManager* records = FindKpiRecords();
  const bool is_asked_for = Preferences::Has(PrefConstants::PREF_RESET_PERFORMANCE_BENCHMARK_CHECK);
  // This return leaves the flag and the preference as they are, so a later battle can still be
  // rated.
  if (!profiler || !records || Settings::GetInstance().IsHeadlessServer) return;
  if (profiler->IsBenchmarkLogged && !is_asked_for) return;

  const auto benchmark =
      PerformanceBenchmark::Calculate(Service::GetContentDatabase(), *profiler, is_campaign_battle);
  // A device that is too slow gets a stored preference instead of a record, so its scores aren't
  // sent from here.
  if (benchmark && IsTooSlowForItsQuality(*benchmark)) {
    Preferences::SetInt(PrefConstants::PREF_RESET_QUALITY_SETTINGS, 1);
  } else if (benchmark) {
    const ProfilerContextId battle =
        is_campaign_battle ? ProfilerContextId::PveBattle : ProfilerContextId::PvpBattle;
    StructuredLogObject& record =
        records->GetLogObject(KpiId::PerformanceBenchmarkLogObject, /*calculates_value=*/false);
    record.AddKeyValueData("TotalFpsScore", benchmark->TotalFpsScore);
    record.AddKeyValueData("TotalMemoryScore", benchmark->TotalMemoryScore);
    record.AddKeyValueData("NormalizedFpsScore", benchmark->NormalizedFpsScore);
    record.AddKeyValueData("NormalizedMemoryScore", benchmark->NormalizedMemoryScore);
    record.AddKeyValueData("BattleType", static_cast<int>(battle));
    record.Log();
  }
  // Reached also when there is no benchmark, so that battle uses up the attempt. The preference is
  // removed along with it; if it stayed, each later battle would be rated again.
  profiler->IsBenchmarkLogged = true;
  Preferences::Remove(PrefConstants::PREF_RESET_PERFORMANCE_BENCHMARK_CHECK);
}

void Analytics::LogMissionFueEvent(int step_number, const char* step_name, const char* message) {
  if (PlayerMetaUtils::HasCompletedTutorial(TutorialIds::ARENA_TUTORIAL)) return;
  BITutorialLoggingEventInfo step;
  step.EventName = "funnel.ftue8";
  step.Type = "ftue8_pvp";
  step.StepNumber = step_number;
  step.StepName = step_name;
  step.Message = message;
  SendClientEvent(EventId::TutorialStepCompleted, step);
}

void Analytics::LogHandledException(const std::exception& exception) {
  // The instance is tested first, since the crash manager is reached through it; if either is
  // absent, the exception is dropped silently.
  if (GameService::HasInstance() && GameService::Get().CrashReportingManager) {
    GameService::Get().CrashReportingManager->LogHandledException(exception);
  }
}

}  // namespace Vantor
