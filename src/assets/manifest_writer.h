#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "platform/system/bytes.h"

namespace Pellix {

/// Makes the manifest of a content server, as JSON or binary. The same files give the same bytes,
/// whatever the order of adding.
class ManifestWriter {
 public:
  struct File {
    uint32_t Crc = 0;
    int32_t Version = 0;  // Also the first part of the file's address.
    uint32_t Size = 0;
  };

  /// `path` must be relative, without quotes and backslashes.
  void Add(const std::string& path, const File& file) { files_.insert_or_assign(path, file); }

  /// For `RemoteFileManifest`.
  Bytes WriteJson() const;
  /// For `RemoteFileManifestBinary`.
  Bytes WriteBinary() const;

 private:
  std::map<std::string, File> files_;
};

}  // namespace Pellix
