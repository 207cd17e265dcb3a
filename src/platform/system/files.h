#pragma once

#include <cstdio>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/system/bytes.h"
#include "platform/system/exception.h"
#include "platform/text/date_time.h"

namespace Pellix::inline Platform {

class FileError : public Exception {
 public:
  enum class Kind { AccessDenied, NoFolder, Other };

  FileError(Kind kind, const std::string& message) : Exception(message), kind_(kind) {}
  Kind GetKind() const { return kind_; }

 private:
  Kind kind_;
};

/// A text file of some 32 MB at most, written line by line. Written lines survive if the process
/// dies.
class LogFile {
 public:
  /// False if the file is full, or the line could not be written completely.
  bool WriteLine(std::string_view line);

 private:
  friend class Files;
  struct Closer {
    void operator()(std::FILE* file) const { std::fclose(file); }
  };

  explicit LogFile(std::FILE* file) : file_(file) {}

  std::unique_ptr<std::FILE, Closer> file_;
};

/// Reads and writes whole files, from any thread. Failures throw a `FileError` with the path.
class Files {
 public:
  struct Entry {
    std::string Name;
    DateTime Changed;
    int64_t Size;
  };

  enum class Access { Everybody, OwnerOnly };

  static bool Exists(const std::string& path);
  /// Also creates missing parents; the folder may exist already.
  static void CreateFolder(const std::string& path);
  static Bytes ReadAll(const std::string& path);
  /// Replaces the file atomically: readers find the old content or the new, even if this process
  /// dies meanwhile.
  static void WriteAll(const std::string& path, ByteView content,
                       Access access = Access::Everybody);
  /// The files of a folder, without its sub-folders.
  static std::vector<Entry> List(const std::string& folder);
  /// A missing file is fine.
  static void Remove(const std::string& path);
  /// Makes the file look as if it had changed now. Ignores failures, as for a missing file.
  static void Touch(const std::string& path);
  /// Creates the file, but not its folder. Empties a file that is full.
  static LogFile OpenAppend(const std::string& path);
};

}  // namespace Pellix::inline Platform
