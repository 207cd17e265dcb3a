/*
 * Keeps callbacks sorted by due time and then id, with a second map from id to due time so that
 * `Cancel` can find them.
 */
#include "backend/client/basic_scheduler.h"

#include <algorithm>
#include <cassert>

namespace Corvane::Tarvo::inline Client {

int32_t BasicScheduler::Schedule(TimeSpan delay, ScheduleCallback callback) {
  assert(callback);
  const int32_t id = next_id_++;
  const TimeSpan end_time = now_ + std::clamp(delay, MIN_DELAY, MAX_DELAY);
  events_.emplace(std::pair(end_time, id), std::move(callback));
  end_times_.emplace(id, end_time);
  return id;
}

void BasicScheduler::Cancel(int32_t id) {
  if (const auto entry = end_times_.extract(id)) events_.extract({entry.mapped(), id});
}

void BasicScheduler::AdvanceTime(TimeSpan delta) {
  now_ += delta;
  while (!events_.empty() && events_.begin()->first.first <= now_) {
    // Removed from both maps before it runs, so it may schedule or cancel freely. New events lie
    // at least `MIN_DELAY` after `now_`, so the loop ends.
    const auto event = events_.extract(events_.begin());
    end_times_.erase(event.key().second);
    event.mapped()();
  }
}

}  // namespace Corvane::Tarvo::inline Client
