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
  /// file, which contains a binary 64-bit number. Tests use such a file to control the clock.
  explicit BackendClock(std::string file = "") : file_(std::move(file)) {}

  /// Returns the current time. Throws `FileError` if the clock's file can't be read.
  int64_t GetNow() const;
  /// Changes the current time. The clock then continues to run from there.
  void Set(int64_t time) { offset_ += time - GetNow(); }
  /// Whether the clock shows the unchanged system time.
  bool IsTrue() const { return file_.empty() && offset_ == 0; }
  struct Shift {
    int64_t Forward = 0;
    int64_t Back = 0;
  };
  /// By how many milliseconds the system clock is ahead of its lowest setting since the start, and
  /// behind its highest. Only knows the settings at the start and at calls of this function. Both
  /// are 0 if the time comes from a file.
  Shift GetShift();

 private:
  /// The system time minus the monotonic clock's time, in milliseconds.
  static int64_t GetDifference();

  std::string file_;
  std::atomic<int64_t> offset_ = 0;
  int64_t least_difference_ = GetDifference();
  int64_t greatest_difference_ = least_difference_;
};

}  // namespace Vantor
