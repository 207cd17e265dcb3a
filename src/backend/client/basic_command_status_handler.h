#pragma once

#include <cstddef>
#include <optional>
#include <vector>

#include "backend/client/basic_scheduler.h"
#include "platform/text/date_time.h"

namespace Corvane::Tarvo::inline Client {

class CommandCallResult;

/// Resends failed commands, after longer delays if failures follow each other closely.
class BasicCommandStatusHandler {
 public:
  /// The delay after a failure is `wait_period` times the next factor of `period_scale`; the last
  /// factor repeats. The factors restart after more than `reset_period` without a failure, by
  /// default three wait periods.
  explicit BasicCommandStatusHandler(TimeSpan wait_period = std::chrono::seconds(1),
                                     std::optional<TimeSpan> reset_period = std::nullopt,
                                     std::vector<double> period_scale = {0, 0.5, 1, 2});

  void OnCommandComplete(CommandCallResult& result);

 private:
  TimeSpan wait_period_;
  TimeSpan reset_period_;
  std::vector<double> scale_;
  Pellix::DateTime last_time_;
  size_t step_ = 0;
};

}  // namespace Corvane::Tarvo::inline Client
