#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "core/collections/text_map.h"
#include "platform/bytes.h"

namespace Pellix {

/// What the content server has.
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
  size_t GetCount() const { return files_.size(); }

 private:
  friend class JsonManifestReader;
  friend class CompactManifestReader;

  /// False when the path is there already.
  bool Add(File file);

  TextMap<File> files_;  // By path in lower case.
};

}  // namespace Pellix
