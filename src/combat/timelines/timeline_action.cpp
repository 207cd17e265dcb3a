/*
 * Plays the actions of one content row in order of their times by sending an event for each.
 * Initialization binds the entity and the row, updates then advance the timer until the total time
 * is reached, and the pool finally resets the object.
 */
#include "combat/timelines/timeline_action.h"

#include <utility>

#include "content/content_database.h"
#include "content/schema/actions_sheets.h"
#include "core/logging/debug.h"
#include "game/event_observers.h"

namespace Vantor {

void TimelineAction::Initialize(uint32_t id, Entity& entity, std::string_view timeline_id,
                                TimelineParameters parameters) {
  using Id = ActionTimelineColumnId;
  const Row& row = Service::GetContentDatabase().GetRow(SheetId::ActionTimeline, timeline_id);
  id_ = id;
  entity_ = &entity;
  parameters_ = std::move(parameters);
  actions_ = row.GetStringArray(Id::Actions);
  times_ = row.GetIntArray(Id::Times);
  cancel_actions_ = row.GetStringArray(Id::CancelActions);
  total_time_ = row.GetUint(Id::TotalTime);
  if (times_.empty()) Debug::LogErrorFormat("Null times for action {0}", timeline_id);
}

bool TimelineAction::Update(uint32_t delta_ms) {
  timer_ += delta_ms;
  // Checks for the end before each action, because the previous one may have cancelled the
  // timeline.
  while (!is_over_ && next_action_index_ < std::min(times_.size(), actions_.size()) &&
         static_cast<uint32_t>(times_[next_action_index_]) <= timer_) {
    TriggerAction(actions_[next_action_index_++]);
  }
  if (is_over_ || timer_ == 0 || timer_ < total_time_) return false;
  // If the callback cancels this timeline, the timeline doesn't count as finished.
  if (on_done_) std::exchange(on_done_, nullptr)(id_, entity_.Get());
  return !std::exchange(is_over_, true);
}

void TimelineAction::Cancel() {
  // Set before the cancel actions are sent. Their events then start out as over, so `IsCancelled`
  // is false and they are still executed.
  is_over_ = true;
  on_done_ = nullptr;
  for (const std::string_view action_uid : cancel_actions_) TriggerAction(action_uid);
}

void TimelineAction::TriggerAction(std::string_view action_uid) {
  Entity* entity = entity_.Get();
  if (!entity) return;
  SendSimEvent(EventId::OnTimelineActionTriggered,
               TimelineActionEventParam(action_uid, *entity, parameters_, is_over_));
}

// Also drops the callback and the shared random generator, so nothing leaks into the next use.
void TimelineAction::OnReturnToPool() { *this = {}; }

}  // namespace Vantor
