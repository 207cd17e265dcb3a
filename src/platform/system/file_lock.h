#pragma once

#include <string>

namespace Pellix::inline Platform {

/// An advisory lock on a file. It is released when this object is destroyed or the process ends.
class FileLock {
 public:
  /// Creates the file if it is missing, but doesn't lock it. Throws `FileError` on failure.
  explicit FileLock(const std::string& path);
  FileLock(const FileLock&) = delete;
  FileLock& operator=(const FileLock&) = delete;
  ~FileLock();

  // `LockShared` and `LockAlone` wait until the lock is available.
  void LockShared();
  void LockAlone();
  bool TryLockAlone();

 private:
  int file_;
};

}  // namespace Pellix::inline Platform
