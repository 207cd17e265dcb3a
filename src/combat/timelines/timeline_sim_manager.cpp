/*
 * Keeps timelines in two lists, created and running, and advances the running ones with the
 * simulation clock. Starting moves a timeline from the first list to the second. Finished and
 * cancelled ones stay listed until the end of the step, then their objects return to the pool.
 */
#include "combat/timelines/timeline_sim_manager.h"

#include <algorithm>

#include "core/collections/tuples.h"
#include "core/time/sim_time_engine.h"
#include "game/event_observers.h"

namespace Vantor {
namespace {

// The expected maximum number of simultaneous timelines. Memory for them is reserved in advance.
constexpr int kExpectedAtOnce = 64;

}  // namespace

uint32_t TimelineId::GetNext(uint32_t& last_id) {
  // After the highest id, the counter wraps around to 0, which is `INVALID`.
  if (++last_id == INVALID) throw Exception("TimelineId id rollover has occurred");
  return last_id;
}

TimelineSimManager::TimelineSimManager()
    : clock_(Service::GetSim().GetSimTime()), pool_(kExpectedAtOnce) {
  unstarted_.reserve(kExpectedAtOnce);
  running_.reserve(kExpectedAtOnce);
  clock_.RegisterSimTimeObserver(this);
}

TimelineSimManager::~TimelineSimManager() { clock_.UnregisterSimTimeObserver(this); }

uint32_t TimelineSimManager::CreateTimelineAction(Entity& entity, std::string_view timeline_id,
                                                  TimelineParameters parameters) {
  const uint32_t id = TimelineId::GetNext(last_id_);
  unstarted_.push_back(pool_.GetFromPool());
  unstarted_.back()->Initialize(id, entity, timeline_id, std::move(parameters));
  return id;
}

void TimelineSimManager::StartTimelineAction(uint32_t id, TimelineAction::DoneCallback on_done) {
  const auto place = std::ranges::find(unstarted_, id, &TimelineAction::GetId);
  if (place == unstarted_.end()) return;
  TimelineAction& timeline = **place;
  unstarted_.erase(place);
  // Must happen before the first update, because an action at time 0 may cancel this timeline, and
  // `CancelTimeline` only searches the running ones.
  running_.push_back(&timeline);
  timeline.SetDoneCallback(std::move(on_done));
  timeline.Update(0);
}

void TimelineSimManager::TriggerTimelineAction(Entity& entity, std::string_view timeline_id) {
  StartTimelineAction(CreateTimelineAction(entity, timeline_id));
}

void TimelineSimManager::CancelTimeline(uint32_t id) {
  const auto place = std::ranges::find(running_, id, &TimelineAction::GetId);
  // A timeline that is over may still be listed. The check keeps its cancel actions from being
  // triggered again.
  if (place != running_.end() && !(*place)->IsOver()) (*place)->Cancel();
}

int TimelineSimManager::GetRunningCount() const {
  return static_cast<int>(std::ranges::count(running_, false, &TimelineAction::IsOver));
}

void TimelineSimManager::OnSimTime(uint32_t dt) {
  // Timelines that are started during this loop are only updated from the next step on.
  const size_t count = running_.size();
  // Uses indices, because a timeline started by an action may reallocate the vector.
  for (size_t i = 0; i < count; i++) {
    TimelineAction& timeline = *running_[i];
    if (timeline.Update(dt)) {
      SendSimEvent(EventId::OnTimelineDone, Boxed<uint32_t>(timeline.GetId()));
    }
  }
  // Cancelled timelines are removed here too, but without the event `OnTimelineDone`.
  std::erase_if(running_, [this](TimelineAction* timeline) {
    const bool is_over = timeline->IsOver();
    if (is_over) pool_.ReturnToPool(timeline);
    return is_over;
  });
}

}  // namespace Vantor
