/*
 * Tells the backend's time from the system clock or a file, plus an offset, and tracks how far the
 * system clock was moved.
 */
#include "services/command_server/backend_clock.h"

#include <algorithm>
#include <cstring>

#include "platform/system/clock.h"
#include "platform/system/files.h"

namespace Vantor {

int64_t BackendClock::GetNow() const {
  if (file_.empty()) return Pellix::Clock::GetUtcNow().ToUnixMilliseconds() + offset_;
  const Pellix::Bytes bytes = Pellix::Files::ReadAll(file_);
  int64_t time = 0;
  if (bytes.size() != sizeof time) {
    throw Pellix::FileError(Pellix::FileError::Kind::Other, file_ + " tells no time");
  }
  // The bytes are copied unchanged, so the file must use this machine's byte order.
  std::memcpy(&time, bytes.data(), sizeof time);
  return time + offset_;
}

int64_t BackendClock::GetDifference() {
  using Pellix::Clock;
  return Clock::GetUtcNow().ToUnixMilliseconds() - Clock::GetSteadyUtcNow().ToUnixMilliseconds();
}

BackendClock::Shift BackendClock::GetShift() {
  if (!file_.empty()) return {};
  const int64_t difference = GetDifference();
  least_difference_ = std::min(least_difference_, difference);
  greatest_difference_ = std::max(greatest_difference_, difference);
  // If the differences so far were 100, 160 and now 130, the least is 100 and the greatest 160, so
  // both shifts are 30.
  return {difference - least_difference_, greatest_difference_ - difference};
}

}  // namespace Vantor
