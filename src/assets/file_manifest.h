#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "core/collections/text_map.h"
#include "platform/bytes.h"

namespace Pellix {

/// What the content server has, or what the program ships with.
class FileManifest {
 public:
  struct File {
    std::string Path;
    std::string Folder;  // Where the server keeps this version.
    int32_t Version = 0;
    std::string Crc = {};  // 8 upper-case hexadecimal digits; empty if the manifest tells none.
    int32_t Size = 0;
  };

  /// Reads either form, JSON or the compact one; the first byte tells which. Null, with the reason
  /// in the log, if the file is unsound.
  static std::unique_ptr<FileManifest> Parse(ByteView bytes);

  /// Whatever the case; null if there is none.
  const File* Find(std::string_view path) const;
  /// By path in lower case.
  const TextMap<File>& GetFiles() const { return files_; }

 private:
  friend class JsonManifestReader;
  friend class CompactManifestReader;

  /// False when the path is there already.
  bool Add(const File& file);

  TextMap<File> files_;
};

}  // namespace Pellix
