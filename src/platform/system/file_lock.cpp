#include "platform/system/file_lock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <system_error>

#include "platform/system/files.h"

namespace Pellix::inline Platform {

FileLock::FileLock(const std::string& path)
    : file_(open(path.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, S_IRUSR | S_IWUSR)) {
  if (file_ < 0) {
    throw FileError(FileError::Kind::Other,
                    "Cannot open " + path + ": " + std::generic_category().message(errno));
  }
}

FileLock::~FileLock() { close(file_); }

void FileLock::LockShared() { TEMP_FAILURE_RETRY(flock(file_, LOCK_SH)); }
void FileLock::LockAlone() { TEMP_FAILURE_RETRY(flock(file_, LOCK_EX)); }
bool FileLock::TryLockAlone() { return flock(file_, LOCK_EX | LOCK_NB) == 0; }

}  // namespace Pellix::inline Platform
