#include "platform/system/files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>
#include <filesystem>
#include <system_error>

namespace Pellix::inline Platform {

namespace {

/// Limited, since an error may repeat in every frame, and its text may come from untrusted content.
constexpr int64_t kMostLogBytes = 32 << 20;

[[noreturn]] void Fail(const std::string& action, const std::string& path, int error) {
  using Kind = FileError::Kind;
  const bool is_denied = error == EACCES || error == EPERM || error == EROFS;
  const Kind kind = is_denied                             ? Kind::AccessDenied
                    : error == ENOENT || error == ENOTDIR ? Kind::NoFolder
                                                          : Kind::Other;
  throw FileError(kind,
                  "Cannot " + action + " " + path + ": " + std::generic_category().message(error));
}

/// Closes a descriptor that an exception would leak.
class Descriptor {
 public:
  explicit Descriptor(int descriptor) : descriptor_(descriptor) {}
  Descriptor(const Descriptor&) = delete;
  Descriptor& operator=(const Descriptor&) = delete;
  ~Descriptor() { close(descriptor_); }
  operator int() const { return descriptor_; }

 private:
  int descriptor_;
};

/// Returns 0, or the `errno` of the step that failed.
int WriteDurably(int descriptor, ByteView content) {
  while (!content.empty()) {
    const ssize_t written = write(descriptor, content.data(), content.size());
    if (written < 0) {
      if (errno == EINTR) continue;
      return errno;
    }
    content = content.subspan(static_cast<size_t>(written));
  }
  // Otherwise a power cut after `WriteAll` has renamed the file could leave it empty.
  return fsync(descriptor) == 0 ? 0 : errno;
}

}  // namespace

bool LogFile::WriteLine(std::string_view line) {
  if (std::ftell(file_.get()) > kMostLogBytes) return false;
  std::fwrite(line.data(), 1, line.size(), file_.get());
  std::fputc('\n', file_.get());
  const bool succeeded = std::fflush(file_.get()) == 0 && !std::ferror(file_.get());
  std::clearerr(file_.get());
  return succeeded;
}

bool Files::Exists(const std::string& path) {
  std::error_code ignored;
  return std::filesystem::exists(path, ignored);
}

void Files::CreateFolder(const std::string& path) {
  std::error_code error;
  std::filesystem::create_directories(path, error);
  if (error) Fail("create", path, error.value());
}

Bytes Files::ReadAll(const std::string& path) {
  const Descriptor file(open(path.c_str(), O_RDONLY | O_CLOEXEC));
  struct stat status {};
  if (file < 0 || fstat(file, &status) != 0) Fail("read", path, errno);
  if (S_ISDIR(status.st_mode)) Fail("read", path, EISDIR);
  Bytes content(static_cast<size_t>(status.st_size));
  size_t size = 0;
  while (true) {
    // Special files report no size, and others may grow while they are read.
    if (size == content.size()) content.resize(size + 4096);
    const ssize_t got = read(file, content.data() + size, content.size() - size);
    if (got < 0 && errno == EINTR) continue;
    if (got < 0) Fail("read", path, errno);
    if (got == 0) break;
    size += static_cast<size_t>(got);
  }
  content.resize(size);
  return content;
}

void Files::WriteAll(const std::string& path, ByteView content, Access access) {
  std::string temporary = path + ".XXXXXX";
  int error = 0;
  {
    const Descriptor file(mkostemp(temporary.data(), O_CLOEXEC));
    if (file < 0) Fail("write", path, errno);
    if (access == Access::Everybody) fchmod(file, 0644);
    error = WriteDurably(file, content);
  }
  if (error == 0 && std::rename(temporary.c_str(), path.c_str()) != 0) error = errno;
  if (error != 0) {
    unlink(temporary.c_str());
    Fail("write", path, error);
  }
}

std::vector<Files::Entry> Files::List(const std::string& folder) {
  std::vector<Entry> files;
  std::error_code error;
  for (std::filesystem::directory_iterator i(folder, error), end; !error && i != end;
       i.increment(error)) {
    struct stat status {};
    if (stat(i->path().c_str(), &status) != 0 || !S_ISREG(status.st_mode)) continue;
    const DateTime changed =
        DateTime::FromUnixSeconds(status.st_mtim.tv_sec).AddTicks(status.st_mtim.tv_nsec / 100);
    files.push_back({i->path().filename().string(), changed, status.st_size});
  }
  if (error) Fail("list", folder, error.value());
  return files;
}

void Files::Remove(const std::string& path) {
  if (unlink(path.c_str()) != 0 && errno != ENOENT) Fail("remove", path, errno);
}

void Files::Touch(const std::string& path) { utimensat(AT_FDCWD, path.c_str(), nullptr, 0); }

LogFile Files::OpenAppend(const std::string& path) {
  std::error_code error;
  const bool is_full = std::filesystem::file_size(path, error) > kMostLogBytes && !error;
  std::FILE* file = std::fopen(path.c_str(), is_full ? "we" : "ae");
  if (!file) Fail("append to", path, errno);
  return LogFile(file);
}

}  // namespace Pellix::inline Platform
