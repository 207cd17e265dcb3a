#pragma once

#include <atomic>
#include <cstdint>
#include <string>
#include <utility>

namespace Vantor {

/// The backend's time, in milliseconds since 1970.
class BackendClock {
 public:
  /// Without a file it is the machine's. With one it shows the time in the file's first 8 bytes,
  /// which a test can change in each of its frames.
  explicit BackendClock(std::string file = "") : file_(std::move(file)) {}

  /// Throws `FileError`.
  int64_t GetNow() const;
  /// It continues from there.
  void Set(int64_t time) { offset_ += time - GetNow(); }
  bool IsTrue() const { return file_.empty() && offset_ == 0; }
  /// Milliseconds by which the machine's calendar was set ahead since this was created, 0 or more.
  /// Games learn of it only with their next reply.
  int64_t GetLead() const;

 private:
  /// The calendar's lead over the monotonic clock.
  static int64_t GetDifference();

  std::string file_;
  std::atomic<int64_t> offset_ = 0;
  const int64_t first_difference_ = GetDifference();
};

}  // namespace Vantor
