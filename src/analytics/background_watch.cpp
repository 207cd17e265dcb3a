/*
 * Merges pause and focus events into single absences: the first sign of leaving starts one, the
 * first sign of return ends it.
 */
#include "analytics/background_watch.h"

#include "platform/system/clock.h"

namespace Vantor {

BackgroundWatch::BackgroundWatch(std::function<void(float, float)> on_return)
    : on_return_(std::move(on_return)) {
  events_.OnClient(EventId::ApplicationPaused, [this] { Leave(); });
  events_.OnClient(EventId::ApplicationLostFocus, [this] { Leave(); });
  events_.OnClient(EventId::ApplicationResumed, [this] { Return(); });
  events_.OnClient(EventId::ApplicationGainedFocus, [this] { Return(); });
}

void BackgroundWatch::Leave() {
  if (!left_) left_ = Clock::GetRealTime();
}

void BackgroundWatch::Return() {
  // Clears the time before the callback runs, so a second return event reports nothing.
  if (left_) on_return_(*std::exchange(left_, std::nullopt), Clock::GetRealTime());
}

}  // namespace Vantor
