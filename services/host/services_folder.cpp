#include "services/host/services_folder.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include "platform/system/files.h"

namespace Vantor {

using Pellix::FileError;

FileLock::FileLock(const std::string& path)
    : file_(open(path.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, S_IRUSR | S_IWUSR)) {
  if (file_ < 0) throw FileError(FileError::Kind::Other, "Cannot open " + path);
}

FileLock::~FileLock() { close(file_); }

void FileLock::LockShared() { TEMP_FAILURE_RETRY(flock(file_, LOCK_SH)); }
void FileLock::LockAlone() { TEMP_FAILURE_RETRY(flock(file_, LOCK_EX)); }
bool FileLock::TryLockAlone() { return flock(file_, LOCK_EX | LOCK_NB) == 0; }

ServicesFolder::ServicesFolder(std::string path) : path_(std::move(path)) {
  Pellix::Files::CreateFolder(path_);
  if (chmod(path_.c_str(), S_IRWXU) != 0) {
    throw FileError(FileError::Kind::AccessDenied, "Cannot keep others out of " + path_);
  }
}

}  // namespace Vantor
