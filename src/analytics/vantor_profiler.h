#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <vector>

#include "analytics/background_watch.h"
#include "analytics/device_profilers.h"
#include "analytics/profiler_records.h"
#include "core/time/time_observers.h"
#include "game/event_observers.h"

namespace Vantor {

class StructuredLogDataManager;

/// Measures how long the game takes to reach its screens and battles, how smoothly it runs there,
/// and what memory and battery it takes; and counts a few of the game's events. KPI records read
/// its results. The game calls it through `Analytics`.
class VantorProfiler final : public ITrueFrameTimeObserver {
 public:
  // Seconds.
  static constexpr float FRAME_CHOPPINESS_SAMPLE_PERIOD = 1;
  static constexpr float TRANSPORT_SAMPLE_PERIOD = 1;
  static constexpr float BATTERY_SAMPLE_PERIOD = 5;

  /// `records` must outlive this. The event manager must be initialised.
  explicit VantorProfiler(StructuredLogDataManager* records);
  VantorProfiler(const VantorProfiler&) = delete;
  VantorProfiler& operator=(const VantorProfiler&) = delete;
  ~VantorProfiler();

  /// From now on `EndRegion` sends records, and the event `ProfilerRegionFinishDelayed` works.
  void FinishInitialization();

  /// Turns all measuring on or off, from the next frame on.
  void SetEnabled(bool is_enabled) { will_be_enabled_ = is_enabled; }
  bool IsEnabled() const { return is_enabled_; }

  void BeginRegion(ProfilerRegionId id);
  /// Null while disabled, and if the region was never begun. A second call keeps the first end
  /// time, and sends the region's KPI record again.
  const ProfilerRegion* EndRegion(ProfilerRegionId id);
  void EndRegionDelayed(ProfilerRegionId id);
  void Marker(ProfilerMarkerId id, float value);
  /// The next frame time is not sampled, since it includes the load.
  void BeginSampleCapture(ProfilerContextId id);
  void EndSampleCapture(ProfilerContextId id);
  /// Adds a sample to all running captures.
  void AccumulateSample(ProfilerAccumulatorId id, float value);

  // Null if nothing was measured.
  const ProfilerRegion* FindRegionById(ProfilerRegionId id) const;
  const FirstAndLast<ProfilerMarker>* FindMarkersById(ProfilerMarkerId id) const;
  const FirstAndLast<ProfilerCaptureContext>* FindCompletedCaptureContextsById(
      ProfilerContextId id) const;
  /// 0 for a region that has not ended.
  float CalculateRegionRange(ProfilerRegionId id) const;

  void OnTrueFrameTime(float dt) override;

  /// All bytes that the battle's transport has carried; none while there is no transport.
  std::function<std::optional<int64_t>()> GetTransportBytes;
  struct MemoryProfiler MemoryProfiler;
  bool IsBenchmarkLogged = false;

 private:
  struct Capture {
    ProfilerContextId Id;
    bool IsActive = false;
    ProfilerCaptureContext Samples = {};
    // Totals of the current second.
    float WindowSeconds = 0;
    uint32_t WindowFrames = 0;
  };

  void ObserveEvents();
  void AddBackgroundTime(float left, float now);
  void SampleFrame(float dt);
  void SampleTransport(float dt);
  void SampleBattery(float dt);

  StructuredLogDataManager* records_;
  bool is_enabled_ = true;
  bool will_be_enabled_ = true;
  bool sends_records_ = false;
  std::map<ProfilerRegionId, ProfilerRegion> regions_;
  std::vector<ProfilerRegionId> ending_regions_;  // To end in two frames.
  std::vector<ProfilerRegionId> ended_regions_;   // To end in the next frame.
  std::map<ProfilerMarkerId, FirstAndLast<ProfilerMarker>> markers_;
  std::vector<Capture> captures_;  // The oldest first.
  std::map<ProfilerContextId, FirstAndLast<ProfilerCaptureContext>> completed_captures_;
  int64_t last_transport_bytes_ = 0;
  float transport_sample_time_ = 0;
  float battery_sample_time_ = 0;
  BackgroundWatch background_{[this](float left, float now) { AddBackgroundTime(left, now); }};
  EventObservers events_;
};

}  // namespace Vantor
