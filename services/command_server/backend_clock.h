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

 private:
  std::string file_;
  std::atomic<int64_t> offset_ = 0;
};

}  // namespace Vantor
