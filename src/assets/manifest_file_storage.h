#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "platform/system/bytes.h"

namespace Pellix {

/// Keeps the last manifest between runs. Its path, version and checksum are in the same file, since
/// preferences could disagree with it after a crash, and a server has no preferences. Manifests of
/// a version below 1 are not kept. Disk errors are logged.
class ManifestFileStorage {
 public:
  /// None unless the stored manifest has this path and version. Empty if the file is damaged.
  static std::optional<Bytes> Read(std::string_view path, int32_t version);
  /// Writes in the background.
  static void Write(std::string_view path, int32_t version, Bytes bytes);
  static void Clear();

  static std::string GetFilePath();
};

}  // namespace Pellix
