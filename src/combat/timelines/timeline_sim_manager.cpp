#include "combat/timelines/timeline_sim_manager.h"

#include <algorithm>

#include "core/collections/tuples.h"
#include "core/time/sim_time_engine.h"
#include "game/event_observers.h"

namespace Vantor {
namespace {

// A fight's busiest moment may come late, and should find its memory there.
constexpr int kExpectedAtOnce = 64;

}  // namespace

uint32_t TimelineId::GetNext(uint32_t& last_id) {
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
  running_.push_back(&timeline);
  timeline.SetDoneCallback(std::move(on_done));
  Update(timeline, 0);
}

void TimelineSimManager::TriggerTimelineAction(Entity& entity, std::string_view timeline_id) {
  StartTimelineAction(CreateTimelineAction(entity, timeline_id));
}

void TimelineSimManager::CancelTimeline(uint32_t id) {
  TimelineAction* timeline = Stop(id);
  if (!timeline) return;
  timeline->OnCancel();
  if (!timeline->IsUpdating()) pool_.ReturnToPool(timeline);
}

void TimelineSimManager::OnSimTime(uint32_t dt) {
  Passes::Pass pass(passes_, GetRunningCount());
  for (; pass.Cursor.IsActive(); pass.Cursor.Next()) Update(*running_[pass.Cursor.GetIndex()], dt);
}

void TimelineSimManager::Update(TimelineAction& timeline, uint32_t dt) {
  timeline.Update(dt);
  if (timeline.IsStopped()) {
    // It was cancelled from within, and could not go back then.
    pool_.ReturnToPool(&timeline);
  } else if (timeline.IsDone()) {
    const uint32_t id = timeline.GetId();
    pool_.ReturnToPool(Stop(id));
    SendSimEvent(EventId::OnTimelineDone, Boxed<uint32_t>(id));
  }
}

TimelineAction* TimelineSimManager::Stop(uint32_t id) {
  const auto place = std::ranges::find(running_, id, &TimelineAction::GetId);
  if (place == running_.end()) return nullptr;
  TimelineAction* timeline = *place;
  passes_.OnRemove(static_cast<int>(place - running_.begin()));
  running_.erase(place);
  timeline->Stop();
  return timeline;
}

}  // namespace Vantor
