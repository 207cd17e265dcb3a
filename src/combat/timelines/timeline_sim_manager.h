#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "combat/timelines/timeline_action.h"
#include "core/collections/pool.h"
#include "core/time/time_observers.h"

namespace Pellix {
class SimTimeEngine;
}

namespace Vantor {

struct TimelineId {
  static constexpr uint32_t INVALID = 0;
  /// Counts on; throws when the ids have run out.
  static uint32_t GetNext(uint32_t& last_id);
};

/// Runs the timelines of the simulation that is current when it is made, for as long as it lives:
/// `GameService::GetSim().TimelineManager`. Actions and callbacks may start and cancel any
/// timeline, their own too. One that runs to its end sends `OnTimelineDone` with a
/// `Boxed<uint32_t>` of its id.
///
/// Some timelines run in the client's simulation only, so ids are no part of a state hash.
class TimelineSimManager final : private ISimTimeObserver {
 public:
  TimelineSimManager();
  TimelineSimManager(const TimelineSimManager&) = delete;
  TimelineSimManager& operator=(const TimelineSimManager&) = delete;
  /// Drops what still runs, without cancel actions or callbacks.
  ~TimelineSimManager();

  /// It waits to be started, so that the caller has the id before the first action fires.
  /// `timeline_id`: a row of the sheet `ActionTimeline`.
  uint32_t CreateTimelineAction(Entity& entity, std::string_view timeline_id,
                                TimelineParameters parameters = {});
  /// Fires the actions that are due at once. Nothing happens unless the timeline waits.
  void StartTimelineAction(uint32_t id, TimelineAction::DoneCallback on_done = {});
  /// Both in one.
  void TriggerTimelineAction(Entity& entity, std::string_view timeline_id);
  /// Fires its cancel actions, and never calls it done. Nothing happens unless it runs.
  void CancelTimeline(uint32_t id);

  int GetRunningCount() const;

 private:
  void OnSimTime(uint32_t dt) override;

  SimTimeEngine& clock_;
  ObjectPool<TimelineAction> pool_;
  std::vector<TimelineAction*> unstarted_;
  /// In the order of their starts. Finished ones stay until the end of the step.
  std::vector<TimelineAction*> running_;
  uint32_t last_id_ = TimelineId::INVALID;
};

}  // namespace Vantor
