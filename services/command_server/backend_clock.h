#pragma once

#include <atomic>
#include <cstdint>
#include <string>
#include <utility>

namespace Vantor {

/// The clock of the backend. Times are milliseconds since 1970.
class BackendClock {
 public:
  /// If `file` is empty, the clock uses the system time. Otherwise it reads the time from this
  /// file, which contains a 64-bit number. Tests use such a file to control the clock.
  explicit BackendClock(std::string file = "") : file_(std::move(file)) {}

  /// Returns the current time. Throws `FileError` if the clock's file can't be read.
  int64_t GetNow() const;
  /// Changes the current time. The clock then continues to run from there.
  void Set(int64_t time) { offset_ += time - GetNow(); }
  /// Whether the clock shows the unchanged system time.
  bool IsTrue() const { return file_.empty() && offset_ == 0; }
  /// How far the system time was set forward since this object was created, in milliseconds. Never
  /// negative.
  int64_t GetLead() const;

 private:
  /// The difference between system time and monotonic clock.
  static int64_t GetDifference();

  std::string file_;
  std::atomic<int64_t> offset_ = 0;
  const int64_t first_difference_ = GetDifference();
};

}  // namespace Vantor
