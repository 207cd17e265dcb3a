/*
 * Times regions, stores markers and samples frames, and has the KPI records logged that depend on
 * them. Regions and captures are opened and closed by calls from outside, while the frame observer
 * drives the sampling, the delayed ends and the switch between enabled and disabled. Samples go to
 * each active capture, and a finished capture moves to a series that keeps the first and the last.
 * Records are reached only through the record manager.
 */
#include "analytics/vantor_profiler.h"

#include "analytics/cache_miss_event.h"
#include "analytics/kpi_catalogue.h"
#include "analytics/structured_log_data_manager.h"
#include "core/collections/tuples.h"
#include "core/startup/startup_task.h"
#include "core/time/true_time_engine.h"
#include "platform/system/clock.h"

namespace Vantor {

namespace {

constexpr std::pair<EventId, KpiId> kCountedEvents[] = {
    {EventId::CharacterUnlocked, KpiId::EventCountHeroUnlockLogObject},
    {EventId::CharacterRankedIncremented, KpiId::EventCountHeroRankUpLogObject},
    {EventId::CharacterLevelIncremented, KpiId::EventCountHeroLevelUpLogObject},
    {EventId::CharacterHealed, KpiId::EventCountVitagelUsedLogObject},
};

template <class Id, class Record>
void AddToSeries(std::map<Id, FirstAndLast<Record>>& series, Id id, const Record& record) {
  // An id that exists keeps its first record, and only the last is replaced: the values 500, 520
  // and 510 leave 500 and 510.
  series.try_emplace(id, FirstAndLast<Record>{record, record}).first->second.Last = record;
}

template <class Map>
auto* FindMeasured(Map& map, typename Map::key_type id) {
  const auto found = map.find(id);
  return found == map.end() ? nullptr : &found->second;
}

}  // namespace

VantorProfiler::VantorProfiler(StructuredLogDataManager* records) : records_(records) {
  ObserveEvents();
  // Last: if the constructor threw afterwards, the observer would never be unregistered.
  Service::GetTrueTime().RegisterFrameTimeObserver(this);
}

VantorProfiler::~VantorProfiler() { Service::GetTrueTime().UnregisterFrameTimeObserver(this); }

// The handlers use other members through `this`. The observers are the last member, so they are
// destroyed before the members that the handlers need.
void VantorProfiler::ObserveEvents() {
  for (const auto& counted : kCountedEvents) {
    events_.OnClient(counted.first, [this, kpi = counted.second] { records_->LogByType(kpi); });
  }
  events_.OnClient(EventId::StartupTaskCompleted, [this](const StartupTask& task) {
    const std::string name = task.GetName();
    // The key is the task's name up to "StartupTask", so "AudioStartupTask" gives "Audio"; a name
    // without that word is kept whole. Durations are only collected here, without logging the
    // record.
    records_->GetLogObject(KpiId::LoadTimeAppLaunchColdBootLogObject, /*calculates_value=*/false)
        .AddKeyValueData(name.substr(0, name.find("StartupTask")),
                         Format("{0:n2}", task.GetElapsedDuration()));
  });
  events_.OnClient(
      EventId::AssetLoadNotCached, [this](const BackgroundDownloadCacheMissEventCookie& miss) {
        StructuredLogObject& record = records_->GetLogObject(
            KpiId::EventCountBackgroundDownloadMissLogObject, /*calculates_value=*/true);
        // Set after the record's own calculation, whose value it replaces.
        record.SetValue(miss.Status);
        record.AddKeyValueData("AssetName", miss.AssetName);
        record.Log();
      });
  events_.OnClient(EventId::EmbeddedAssetsNotReclassified, [this](const Boxed<int32_t>& count) {
    StructuredLogObject& record = records_->GetLogObject(
        KpiId::EventCountEmbeddedAssetsMissLogObject, /*calculates_value=*/true);
    record.SetValue(count.Value);
    record.Log();
  });
}

void VantorProfiler::FinishInitialization() {
  sends_records_ = true;
  events_.OnClient(EventId::ProfilerRegionFinishDelayed,
                   [this](const Boxed<ProfilerRegionId>& id) { EndRegionDelayed(id.Value); });
}

// Regions and markers

void VantorProfiler::BeginRegion(ProfilerRegionId id) {
  // Beginning a region again replaces it whole, so its old end and background time are gone.
  if (is_enabled_) regions_[id] = {.StartSec = Clock::GetRealTime()};
}

const ProfilerRegion* VantorProfiler::EndRegion(ProfilerRegionId id) {
  ProfilerRegion* region = is_enabled_ ? FindMeasured(regions_, id) : nullptr;
  if (!region) return nullptr;
  if (!region->EndSec) region->EndSec = Clock::GetRealTime();
  // The end time must be set by now, since a record that calculates the region's range would
  // otherwise get 0.
  if (const auto kpi = FindKpiSentAtEndOf(id); kpi && sends_records_) records_->LogByType(*kpi);
  return region;
}

void VantorProfiler::EndRegionDelayed(ProfilerRegionId id) {
  if (is_enabled_ && regions_.contains(id)) ending_regions_.push_back(id);
}

void VantorProfiler::AddBackgroundTime(float left, float now) {
  for (auto& [id, region] : regions_) {
    // The game continues without focus, and may begin regions meanwhile.
    if (!region.EndSec) region.BackgroundSec += now - std::max(left, region.StartSec);
  }
}

const ProfilerRegion* VantorProfiler::FindRegionById(ProfilerRegionId id) const {
  return FindMeasured(regions_, id);
}

float VantorProfiler::CalculateRegionRange(ProfilerRegionId id) const {
  const ProfilerRegion* region = FindRegionById(id);
  return region ? region->CalculateRange() : 0;
}

void VantorProfiler::Marker(ProfilerMarkerId id, float value) {
  if (is_enabled_) AddToSeries(markers_, id, ProfilerMarker{Clock::GetRealTime(), value});
}

const FirstAndLast<ProfilerMarker>* VantorProfiler::FindMarkersById(ProfilerMarkerId id) const {
  return FindMeasured(markers_, id);
}

// Captures

void VantorProfiler::BeginSampleCapture(ProfilerContextId id) {
  if (is_enabled_) captures_.push_back({id});
}

void VantorProfiler::EndSampleCapture(ProfilerContextId id) {
  last_transport_bytes_ = 0;
  // If the same id was begun twice, this ends the older capture.
  const auto capture = std::ranges::find(captures_, id, &Capture::Id);
  if (!is_enabled_ || capture == captures_.end()) return;
  // The samples are copied before the erase, which invalidates the iterator.
  AddToSeries(completed_captures_, id, capture->Samples);
  captures_.erase(capture);
}

void VantorProfiler::AccumulateSample(ProfilerAccumulatorId id, float value) {
  for (Capture& capture : captures_) {
    if (is_enabled_ && capture.IsActive) capture.Samples.AccumulateSample(id, value);
  }
}

const FirstAndLast<ProfilerCaptureContext>* VantorProfiler::FindCompletedCaptureContextsById(
    ProfilerContextId id) const {
  return FindMeasured(completed_captures_, id);
}

void VantorProfiler::OnTrueFrameTime(float dt) {
  // The switch is applied only here, so the setting stays the same for all calls between two
  // frames.
  is_enabled_ = will_be_enabled_;
  if (!is_enabled_) return;
  SampleFrame(dt);
  SampleTransport(dt);
  SampleBattery(dt);
  // Follows the sampling, so a capture begun since the last frame gets its first samples in the
  // next one.
  for (Capture& capture : captures_) capture.IsActive = true;
  // A delayed end passes through two queues: the first frame after the request moves the id to
  // this one, and the second ends the region. Requests made during this loop go to the other queue
  // and do not disturb it.
  for (const ProfilerRegionId id : ended_regions_) EndRegion(id);
  ended_regions_.clear();
  // The queue was just cleared, so the swap also leaves the queue for new requests empty.
  ended_regions_.swap(ending_regions_);
}

void VantorProfiler::SampleFrame(float dt) {
  // A frame without duration would divide by zero. Each frame counts equally in the mean, however
  // long it took: frames of 0.01 s and 0.03 s give 100 and 33.3, so a mean of 66.7.
  if (dt > 0) AccumulateSample(ProfilerAccumulatorId::Framerate, 1 / dt);
  for (Capture& capture : captures_) {
    if (!capture.IsActive) continue;
    capture.WindowSeconds += dt;
    capture.WindowFrames++;
    // A window closes with the first frame that takes it past the period. Frames of 0.25 s reach
    // exactly 1 after four, so the fifth closes it, and the sample is 5 / 1.25 = 4 frames per
    // second.
    if (capture.WindowSeconds <= FRAME_CHOPPINESS_SAMPLE_PERIOD) continue;
    AccumulateSample(ProfilerAccumulatorId::FrameChoppiness,
                     static_cast<float>(capture.WindowFrames) / capture.WindowSeconds);
    capture.WindowSeconds = 0;
    capture.WindowFrames = 0;
  }
}

void VantorProfiler::SampleTransport(float dt) {
  transport_sample_time_ += dt;
  if (transport_sample_time_ < TRANSPORT_SAMPLE_PERIOD) return;
  // Reset even if there is no transport, so the next attempt comes a full period later.
  transport_sample_time_ = 0;
  const std::optional<int64_t> bytes = GetTransportBytes ? GetTransportBytes() : std::nullopt;
  if (!bytes) return;
  // The sample is the growth since the last reading, not divided by the time: totals of 1000 and
  // then 1600 give 600. The exchange stores the new total for the next difference.
  AccumulateSample(ProfilerAccumulatorId::TransportBandwidth,
                   static_cast<float>(*bytes - std::exchange(last_transport_bytes_, *bytes)));
}

void VantorProfiler::SampleBattery(float dt) {
  battery_sample_time_ += dt;
  if (battery_sample_time_ < BATTERY_SAMPLE_PERIOD) return;
  // The excess is carried over, so the readings keep their average pace: 5.2 s leave 0.2 s. After
  // a single frame of 12 s, 7 s remain, and the next frame is due again.
  battery_sample_time_ -= BATTERY_SAMPLE_PERIOD;
  // Only during captures, since the battery's level is read from files, which is slow.
  if (captures_.empty()) return;
  AccumulateSample(ProfilerAccumulatorId::BatteryPercent,
                   BatteryProfiler::GetCurrentBatteryPercent());
}

}  // namespace Vantor
