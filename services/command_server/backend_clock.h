#pragma once

#include <atomic>
#include <cstdint>
#include <string>
#include <utility>

namespace Vantor {

/// The backend's time, in milliseconds since 1970.
class BackendClock {
 public:
  /// Without a file it is the machine's. With one it stands still at what the file's first 8 bytes
  /// say, so that a test can move it with each of its frames.
  explicit BackendClock(std::string file = "") : file_(std::move(file)) {}

  /// Throws `FileError`.
  int64_t GetNow() const;
  /// It goes on from there.
  void Set(int64_t time) { offset_ += time - GetNow(); }
  bool IsTrue() const { return file_.empty() && offset_ == 0; }
  /// By how many milliseconds somebody has set the machine's calendar ahead since this was made, 0
  /// or more. Games learn of it only with their next reply.
  int64_t GetLead() const;

 private:
  /// Of the calendar over a clock that nobody sets.
  static int64_t GetDifference();

  std::string file_;
  std::atomic<int64_t> offset_ = 0;
  const int64_t first_difference_ = GetDifference();
};

}  // namespace Vantor
