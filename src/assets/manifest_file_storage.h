#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "platform/system/bytes.h"

namespace Pellix {

/// Keeps the last manifest between runs. One file holds it together with its path, its version and
/// a checksum, so that these agree whenever the process dies, and on a server, which keeps no
/// preferences. Manifests of a version below 1 are not kept. What the disk refuses is logged.
class ManifestFileStorage {
 public:
  /// None unless the kept one has this path and version. Empty if the file is damaged.
  static std::optional<Bytes> Read(std::string_view path, int32_t version);
  /// In the background.
  static void Write(std::string_view path, int32_t version, Bytes bytes);
  static void Clear();

  static std::string GetFilePath();
};

}  // namespace Pellix
