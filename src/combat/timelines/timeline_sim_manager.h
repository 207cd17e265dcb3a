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
  /// Increments `last_id` and returns it. Throws if there are no more ids.
  static uint32_t GetNext(uint32_t& last_id);
};

/// Runs the timelines of the simulation in which it is created. Available as
/// `GameService::GetSim().TimelineManager`. Actions and callbacks may start and cancel any
/// timeline, including their own. The event `OnTimelineDone` reports the id of each finished
/// timeline as a `Boxed<uint32_t>`.
///
/// The ids must not be part of state hashes, because they differ between server and client.
class TimelineSimManager final : private ISimTimeObserver {
 public:
  TimelineSimManager();
  TimelineSimManager(const TimelineSimManager&) = delete;
  TimelineSimManager& operator=(const TimelineSimManager&) = delete;
  /// Removes all running timelines without triggering their cancel actions or calling their
  /// callbacks.
  ~TimelineSimManager();

  /// Creates a timeline without starting it, and returns its id. `timeline_id`: a row of the sheet
  /// `ActionTimeline`.
  uint32_t CreateTimelineAction(Entity& entity, std::string_view timeline_id,
                                TimelineParameters parameters = {});
  /// Starts a created timeline and triggers its actions at time 0. Does nothing if the timeline was
  /// already started.
  void StartTimelineAction(uint32_t id, TimelineAction::DoneCallback on_done = {});
  /// Creates and starts a timeline.
  void TriggerTimelineAction(Entity& entity, std::string_view timeline_id);
  /// Stops a timeline and triggers its cancel actions. Its callback isn't called. Does nothing if
  /// the timeline isn't running.
  void CancelTimeline(uint32_t id);

  int GetRunningCount() const;

 private:
  void OnSimTime(uint32_t dt) override;

  SimTimeEngine& clock_;
  ObjectPool<TimelineAction> pool_;
  std::vector<TimelineAction*> unstarted_;
  /// The running timelines, in the order in which they were started. Finished timelines are removed
  /// at the end of the step.
  std::vector<TimelineAction*> running_;
  uint32_t last_id_ = TimelineId::INVALID;
};

}  // namespace Vantor
