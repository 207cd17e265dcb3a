/*
 * Handles command results: a success is merely consumed, while a communication failure gets the
 * command resent after a delay. The position in the delay table outlasts the call, so all commands
 * handled by one object share it. Other exceptions pass through to the caller.
 */
#include "backend/client/basic_command_status_handler.h"

#include <utility>

#include "backend/client/command.h"
#include "platform/system/clock.h"

namespace Corvane::Tarvo::inline Client {

BasicCommandStatusHandler::BasicCommandStatusHandler(TimeSpan wait_period,
                                                     std::optional<TimeSpan> reset_period,
                                                     std::vector<double> period_scale)
    : wait_period_(wait_period),
      reset_period_(reset_period.value_or(3 * wait_period)),
      scale_(std::move(period_scale)),
      last_time_(Pellix::Clock::GetUtcNow()) {
  using Pellix::ArgumentException;
  if (wait_period_.count() < 0) throw ArgumentException("The wait period can't be negative.");
  if (reset_period_.count() < 0) throw ArgumentException("The reset period can't be negative.");
  if (scale_.empty()) throw ArgumentException("periodScale must contain values");
}

void BasicCommandStatusHandler::OnCommandComplete(CommandCallResult& result) {
  try {
    result.Consume();
  } catch (const CommunicationException&) {
    const Pellix::DateTime now = Pellix::Clock::GetUtcNow();
    if (GetTimeBetween(std::exchange(last_time_, now), now) > reset_period_) step_ = 0;
    // With the default arguments, failures in close succession wait 0, 0.5, 1 and then 2 seconds
    // each; a gap of more than 3 seconds starts again at 0.
    result.Resend(abs(std::chrono::duration_cast<TimeSpan>(wait_period_ * scale_[step_])));
    if (step_ + 1 < scale_.size()) step_++;
  }
}

}  // namespace Corvane::Tarvo::inline Client
